/** Runs the steps one after another, also past one that fails, and then throws the first failure. */
export async function everyStep(steps: Iterable<() => unknown>): Promise<void> {
  const failures: unknown[] = []
  for (const step of steps) {
    try {
      await step()
    } catch (error) {
      failures.push(error)
    }
  }
  if (failures.length > 0) throw failures[0]
}

/** Waits for all of this work, also past a failure, and then throws the first. */
export async function allEnded(work: readonly Promise<unknown>[]): Promise<void> {
  const failed = (await Promise.allSettled(work)).find(({ status }) => status === 'rejected')
  if (failed) throw (failed as PromiseRejectedResult).reason
}

/** Waits for work whose failure needs no handling here. A load's failure, for example, is told by its page's events. */
export async function whicheverWay(work: Promise<unknown>): Promise<void> {
  await Promise.allSettled([work])
}
