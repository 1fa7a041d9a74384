import { STATEMENT_TIMEOUT } from '@quendal/data/results/codes'
import type { StoreError } from '@quendal/data/types'
import { jittered, ROLLED_BACK_CODES, ROLLED_BACK_DELAYS_MS, wasNeverSent } from '@quendal/data/wire/ask-again'
import { nap } from '@quendal/kit/nap'
import { isOffline } from '@quendal/kit/net-errors'
import { responseOf, type StoreResponse } from './data-source'

export interface RetryOptions {
  readonly delays?: readonly number[]
  readonly sleep?: (waitMs: number) => Promise<void>
  readonly random?: () => number
  readonly onRetry?: (retry: { attempt: number; waitMs: number; error: StoreError }) => void
}

export interface AskAgainOptions extends RetryOptions {
  /** The call changes nothing in the store. */
  readonly safe?: boolean
  /** False for a write whose caller reacts to a time-out itself, by asking for less at once. */
  readonly timeoutRetry?: boolean
}

/**
 * How often a call may be repeated after this error. Expired tokens and reloads of the schema cache are not counted
 * here, because requests are repeated for those in one place further down.
 */
function mostNewAsks(error: StoreError, { safe, timeoutRetry }: AskAgainOptions): number {
  if (wasNeverSent(error)) return Number.POSITIVE_INFINITY
  if (error.code === STATEMENT_TIMEOUT) return safe || timeoutRetry !== false ? 1 : 0
  if (error.code) return ROLLED_BACK_CODES.includes(error.code) ? Number.POSITIVE_INFINITY : 0
  // A write without a response may have been carried out, so it is not repeated.
  return safe && !isOffline() ? 1 : 0
}

/** Runs `ask`, which makes a new request each time, until it succeeds or its error is final. */
export async function askRecordsAgain(
  ask: () => PromiseLike<StoreResponse>,
  options: AskAgainOptions = {},
): Promise<StoreResponse> {
  const { delays = ROLLED_BACK_DELAYS_MS, sleep = nap, random, onRetry } = options
  for (let asked = 0; ; asked++) {
    const response = await responseOf(ask)
    const [{ error }, delay] = [response, delays[asked]]
    if (!error || delay === undefined || asked >= mostNewAsks(error, options)) return response
    const waitMs = jittered(delay, random)
    onRetry?.({ attempt: asked + 1, waitMs, error })
    await sleep(waitMs)
  }
}
