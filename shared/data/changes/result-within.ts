/** Returns the result of the work, or `late` once the time is up. The work itself goes on. */
export async function resultWithin<Result, Late>(
  ms: number,
  work: PromiseLike<Result>,
  late: Late,
): Promise<Result | Late> {
  const timeUp = Promise.withResolvers<Late>()
  const timer = setTimeout(timeUp.resolve, ms, late)
  try {
    return await Promise.race([work, timeUp.promise])
  } finally {
    clearTimeout(timer)
  }
}
