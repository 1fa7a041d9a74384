const GIVE_UP_MS = 30_000

interface PendingReload extends PromiseWithResolvers<void> {
  readonly giveUp: ReturnType<typeof setTimeout>
}

/** The reloads of one reader that have not ended yet, by the key that each of them raised. */
export class PendingReloads {
  readonly #pending = new Map<number, PendingReload>()
  #count = 0

  begin(): { key: number; ended: Promise<void> } {
    const key = ++this.#count
    const ending = Promise.withResolvers<void>()
    const giveUp = setTimeout(
      () => this.#end(key, new Error('That is taking too long. Try again in a moment.')),
      GIVE_UP_MS,
    )
    this.#pending.set(key, { ...ending, giveUp })
    // A reload that nobody awaits is no unhandled rejection.
    ending.promise.catch(() => {})
    return { key, ended: ending.promise }
  }

  /** The read of this key has ended. It has replaced the older ones, which end well whatever became of it. */
  settle(settledKey: number, error?: unknown): void {
    for (const key of this.#pending.keys()) {
      if (key <= settledKey) this.#end(key, key === settledKey ? error : undefined)
    }
  }

  #end(key: number, error: unknown): void {
    const reload = this.#pending.get(key)
    this.#pending.delete(key)
    clearTimeout(reload?.giveUp)
    if (error == null) reload?.resolve()
    else reload?.reject(error)
  }
}
