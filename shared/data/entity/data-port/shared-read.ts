import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'

export interface SharedRead<Result> {
  read(): Promise<Result>
  /** The next `read` asks again, unless one is under way. */
  forget(): void
}

/** All callers share one read and its result, until another person takes over the page. A refusal is not cached. */
export function sharedRead<Result extends { readonly ok: boolean }>(ask: () => Promise<Result>): SharedRead<Result> {
  const memory: { underWay?: Promise<Result>; cached?: Result } = {}
  forgetOnPersonChange(memory, (known) => {
    known.underWay = undefined
    known.cached = undefined
  })

  async function readAnew(): Promise<Result> {
    const underWay = ask()
    memory.underWay = underWay
    try {
      const result = await underWay
      if (result.ok && memory.underWay === underWay) memory.cached = result
      return result
    } finally {
      if (memory.underWay === underWay) memory.underWay = undefined
    }
  }
  return {
    read: async () => memory.cached ?? memory.underWay ?? readAnew(),
    forget() {
      memory.cached = undefined
    },
  }
}
