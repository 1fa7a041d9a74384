import { nap } from '@quendal/kit/nap'
import { isNetError } from '@quendal/kit/net-errors'

export interface BackoffOptions {
  readonly attempts?: number
  readonly initialDelayMs?: number
  readonly maxDelayMs?: number
  readonly backoffFactor?: number
  /** The share by which a wait may be longer or shorter, so that clients do not all come back at once. */
  readonly jitter?: number
  /** By default, the network errors that say they are retryable. */
  readonly retryOn?: (failure: unknown) => boolean
  /** Counted from the first attempt. A failure after it is not retried. */
  readonly deadlineMs?: number
  /** When it returns a number, the wait is that long. */
  readonly retryDelayMs?: (attempt: number, failure: unknown) => number | undefined
  readonly onRetry?: (attempt: number, failure: unknown, delayMs: number) => void
  readonly signal?: AbortSignal
}

function backoffMs(attempt: number, options: BackoffOptions): number {
  const { initialDelayMs = 250, maxDelayMs = 4000, backoffFactor = 2, jitter = 0.25 } = options
  const base = Math.min(maxDelayMs, initialDelayMs * backoffFactor ** (attempt - 1))
  return base + base * Math.min(1, Math.max(0, jitter)) * (Math.random() * 2 - 1)
}

/** Attempts are counted from 1. The failure that ends the trying is thrown as it is. */
export async function retryWithBackoff<Result>(
  run: (attempt: number) => Promise<Result>,
  options: BackoffOptions = {},
): Promise<Result> {
  const { attempts = 3, deadlineMs = Number.POSITIVE_INFINITY, signal } = options
  const { retryOn = (failure) => isNetError(failure) && failure.retryable } = options
  const startedAt = Date.now()
  for (let attempt = 1; ; attempt += 1) {
    signal?.throwIfAborted()
    try {
      return await run(attempt)
    } catch (failure) {
      if (attempt >= attempts || !retryOn(failure) || Date.now() - startedAt >= deadlineMs) throw failure
      const delayMs = Math.max(0, Math.round(options.retryDelayMs?.(attempt, failure) ?? backoffMs(attempt, options)))
      options.onRetry?.(attempt, failure, delayMs)
      await nap(delayMs, signal)
    }
  }
}

/** The wait that a response asks for in "Retry-After", within bounds. Without a number there, the usual wait. */
export function retryAfterMs(
  response: Response,
  { usualMs, leastMs, mostMs }: { readonly usualMs: number; readonly leastMs: number; readonly mostMs: number },
): number {
  const seconds = Number(response.headers.get('Retry-After') ?? Number.NaN)
  return Number.isFinite(seconds) ? Math.max(leastMs, Math.min(seconds * 1000, mostMs)) : usualMs
}
