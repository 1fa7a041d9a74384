export interface DeferredLoader<Module> {
  current(): Module | null
  /** One load for all callers. A failed one is forgotten, so the next call tries again. */
  load(): Promise<Module>
}

export function createDeferredLoader<Module>(start: () => Promise<Module>): DeferredLoader<Module> {
  let loaded: Module | null = null
  let attempt: Promise<Module> | undefined
  return {
    current: () => loaded,
    load() {
      attempt ??= start().then(
        (module) => (loaded = module),
        (error: unknown) => {
          attempt = undefined
          throw error
        },
      )
      return attempt
    },
  }
}
