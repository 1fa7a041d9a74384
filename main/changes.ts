/**
 * Tells the menus, the strips and the home that something has changed which they show. Whoever changes it calls `tell`,
 * and need not know who shows it. The listeners are called once a turn, however much has changed.
 */
export class Changes {
  readonly #listeners = new Set<() => void>()
  #count = 0
  #telling = false

  /** How many there have been. */
  get count(): number {
    return this.#count
  }

  listen(listener: () => void): void {
    this.#listeners.add(listener)
  }

  tell(): void {
    this.#count++
    if (this.#telling) return
    this.#telling = true
    setImmediate(() => {
      this.#telling = false
      for (const listener of this.#listeners) listener()
    })
  }
}
