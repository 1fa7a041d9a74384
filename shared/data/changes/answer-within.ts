/** What the work answers, or `late` once the time is up. The work itself goes on. */
export async function answerWithin<Answer, Late>(
  ms: number,
  work: PromiseLike<Answer>,
  late: Late,
): Promise<Answer | Late> {
  const timeUp = Promise.withResolvers<Late>()
  const timer = setTimeout(timeUp.resolve, ms, late)
  try {
    return await Promise.race([work, timeUp.promise])
  } finally {
    clearTimeout(timer)
  }
}
