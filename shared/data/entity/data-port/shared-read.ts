export interface SharedRead<Answer> {
  read(): Promise<Answer>
  /** The next `read` asks again, unless one is under way. */
  forget(): void
}

/** One answer for all who ask. A refusal is not kept. */
export function sharedRead<Answer extends { readonly ok: boolean }>(ask: () => Promise<Answer>): SharedRead<Answer> {
  let underWay: Promise<Answer> | undefined
  let kept: Answer | undefined
  async function readAnew() {
    const answer = await ask()
    if (answer.ok) kept = answer
    return answer
  }
  return {
    async read() {
      if (kept) return kept
      underWay ??= readAnew().finally(() => {
        underWay = undefined
      })
      return underWay
    },
    forget() {
      kept = undefined
    },
  }
}
