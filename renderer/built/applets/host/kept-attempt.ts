/** One attempt for all who ask while it goes on, and its result for all who ask later. */
export interface KeptAttempt<Result> {
  get(): Promise<Result>
  forget(): void
}

/** An attempt that fails, or whose result is not worth keeping, is forgotten. The next who asks then starts another. */
export function keptAttempt<Result>(
  attempt: () => Promise<Result>,
  isKept: (result: Result) => boolean = () => true,
): KeptAttempt<Result> {
  let kept: Promise<Result> | undefined
  return {
    get() {
      if (kept) return kept
      const started = attempt()
      kept = started
      const drop = () => {
        if (kept === started) kept = undefined
      }
      started.then((result) => isKept(result) || drop(), drop)
      return started
    },
    forget() {
      kept = undefined
    },
  }
}
