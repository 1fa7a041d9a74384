import { nap } from '@quendal/kit/nap'
import type { WireAnswer, WireError } from '../rest/answer'
import { type CaptureFilter, installCaptureFilter } from './capture-filter'

const CANCELLED = '57014'

/** After these errors the database has kept nothing of the call, so that even a write can be repeated. */
export const ROLLED_BACK_CODES: readonly string[] = ['55P03', '40P01', '40001', CANCELLED]
export const ROLLED_BACK_DELAYS_MS: readonly number[] = [500, 1000, 2000, 4000]

const NEVER_SENT_WORDS = /\bSessionCustodyUnavailableError\b|\bsession custody \w+: unavailable\b/

/** No access token could be had, so the request was never sent. */
export function wasNeverSent(error: Partial<WireError> | null | undefined): boolean {
  return error?.code === 'custody_unavailable' || NEVER_SENT_WORDS.test(error?.message ?? '')
}

export interface AskAgainOptions {
  readonly delays?: readonly number[]
  readonly sleep?: (waitMs: number, signal?: AbortSignal) => Promise<void>
  readonly random?: () => number
  readonly signal?: AbortSignal
  readonly keep?: CaptureFilter
  readonly onRetry?: (retry: { attempt: number; waitMs: number; code: string }) => void
}

/** The delay, give or take a quarter, so that calls which met in one lock do not meet again. */
export const jittered = (delayMs: number, random: () => number = Math.random) =>
  Math.round(delayMs * (0.75 + random() / 2))

function newAsksAfter(error: WireError | null, delays: readonly number[]): number {
  if (wasNeverSent(error)) return delays.length
  // A statement that ran out of time will most likely do so again.
  if (error?.code === CANCELLED) return 1
  return ROLLED_BACK_CODES.includes(error?.code ?? '') ? delays.length : 0
}

/** Runs `ask`, which builds a new request each time, until it succeeds or its error is final. */
export async function askAgainIfRolledBack(
  ask: () => PromiseLike<WireAnswer>,
  { delays = ROLLED_BACK_DELAYS_MS, sleep = nap, random, signal, keep, onRetry }: AskAgainOptions = {},
): Promise<WireAnswer> {
  for (let attempt = 0; ; attempt++) {
    signal?.throwIfAborted()
    const stands = (error: WireError | null) => attempt >= newAsksAfter(error, delays)
    const request = ask()
    // Only the failure that the caller gets is recorded, never one that a repeated request got past.
    installCaptureFilter(request, (failure) => keep?.(failure) !== false && stands(failure))
    const answer = await request
    if (stands(answer.error)) return answer
    const waitMs = jittered(delays[attempt] ?? 0, random)
    onRetry?.({ attempt: attempt + 1, waitMs, code: answer.error?.code ?? '' })
    await sleep(waitMs, signal)
  }
}
