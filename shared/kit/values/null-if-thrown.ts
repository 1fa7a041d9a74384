/** What `ask` answers, or null when it throws. For questions whose only way to say no is to throw, as those to `Intl`. */
export function nullIfThrown<Result>(ask: () => Result): Result | null {
  try {
    return ask()
  } catch {
    // The null is the answer; every caller has a fallback for it.
    return null
  }
}
