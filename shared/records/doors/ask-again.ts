import { STATEMENT_TIMEOUT } from '@quendal/data/results/codes'
import type { StoreError } from '@quendal/data/types'
import { jittered, ROLLED_BACK_CODES, ROLLED_BACK_DELAYS_MS, wasNeverSent } from '@quendal/data/wire/ask-again'
import { nap } from '@quendal/kit/nap'
import { isOffline } from '@quendal/kit/net-errors'
import { answerOf, type StoreAnswer } from './data-source'

export interface RetryOptions {
  readonly delays?: readonly number[]
  readonly sleep?: (waitMs: number) => Promise<void>
  readonly random?: () => number
  readonly onRetry?: (retry: { attempt: number; waitMs: number; error: StoreError }) => void
}

export interface AskAgainOptions extends RetryOptions {
  /** The call changes nothing in the store. */
  readonly safe?: boolean
  /** False for a write whose caller answers a time-out by asking for less. */
  readonly timeoutRetry?: boolean
}

/** An expired token and a schema cache reload are not here: each is asked again further down, in one place. */
function mostNewAsks(error: StoreError, { safe, timeoutRetry }: AskAgainOptions): number {
  if (wasNeverSent(error)) return Number.POSITIVE_INFINITY
  if (error.code === STATEMENT_TIMEOUT) return safe || timeoutRetry !== false ? 1 : 0
  if (error.code) return ROLLED_BACK_CODES.includes(error.code) ? Number.POSITIVE_INFINITY : 0
  // A write that got no answer may have landed.
  return safe && !isOffline() ? 1 : 0
}

/** Runs `ask`, which makes a new request each time, until its answer stands. */
export async function askRecordsAgain(
  ask: () => PromiseLike<StoreAnswer>,
  options: AskAgainOptions = {},
): Promise<StoreAnswer> {
  const { delays = ROLLED_BACK_DELAYS_MS, sleep = nap, random, onRetry } = options
  for (let asked = 0; ; asked++) {
    const answer = await answerOf(ask)
    const [{ error }, delay] = [answer, delays[asked]]
    if (!error || delay === undefined || asked >= mostNewAsks(error, options)) return answer
    const waitMs = jittered(delay, random)
    onRetry?.({ attempt: asked + 1, waitMs, error })
    await sleep(waitMs)
  }
}
