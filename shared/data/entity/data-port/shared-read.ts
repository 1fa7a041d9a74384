export interface SharedRead<Result> {
  read(): Promise<Result>
  /** The next `read` asks again, unless one is under way. */
  forget(): void
}

/** All callers share one read and its result. A refusal is not cached. */
export function sharedRead<Result extends { readonly ok: boolean }>(ask: () => Promise<Result>): SharedRead<Result> {
  let underWay: Promise<Result> | undefined
  let cached: Result | undefined
  async function readAnew() {
    const result = await ask()
    if (result.ok) cached = result
    return result
  }
  return {
    async read() {
      if (cached) return cached
      underWay ??= readAnew().finally(() => {
        underWay = undefined
      })
      return underWay
    },
    forget() {
      cached = undefined
    },
  }
}
