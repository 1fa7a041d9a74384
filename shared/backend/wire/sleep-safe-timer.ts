const SLICE_MS = 1000
const ALLOWANCE_MS = 1000

/**
 * A time-out that a short sleep of the computer, or a frozen page, does not use up: time is counted in slices,
 * and no slice counts for much more than its length. After twice the budget by the clock it fires regardless.
 * Returns the function that cancels it.
 */
export function sleepSafeTimer(budgetMs: number, onTimeout: () => void): () => void {
  const startedAt = Date.now()
  let countedMs = 0
  let timer: ReturnType<typeof setTimeout>

  function countSlice() {
    const sliceMs = Math.min(SLICE_MS, budgetMs - countedMs)
    const sliceStartedAt = Date.now()
    timer = setTimeout(() => {
      // At least the slice, so that a clock set back cannot make the wait endless.
      countedMs += Math.max(sliceMs, Math.min(Date.now() - sliceStartedAt, sliceMs + ALLOWANCE_MS))
      if (countedMs >= budgetMs || Date.now() - startedAt >= 2 * budgetMs) onTimeout()
      else countSlice()
    }, sliceMs)
  }

  countSlice()
  return () => clearTimeout(timer)
}
