/** Sets timers; each answers what cancels it. */
export interface Timers {
  after(ms: number, run: () => void): () => void
}

/**
 * Fails with "<who> did not answer within … s" when the work has not ended in time. The signal is aborted as soon
 * as the result stands, so the work has to read all that it needs of an answer's body before it ends.
 */
export async function withinTime<T>(
  timers: Timers,
  ms: number,
  who: string,
  work: (signal: AbortSignal) => Promise<T>,
): Promise<T> {
  const request = new AbortController()
  const late = Promise.withResolvers<never>()
  const cancelTimer = timers.after(ms, () => late.reject(new Error(`${who} did not answer within ${ms / 1000} s`)))
  try {
    return await Promise.race([work(request.signal), late.promise])
  } finally {
    cancelTimer()
    request.abort()
  }
}
