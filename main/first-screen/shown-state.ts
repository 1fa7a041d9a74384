import type { Changes } from '../changes'

/**
 * The state that the first screen shows. Its page asks for that when it loads, and again when it is told of a change.
 * Reading the state can itself bring changes, such as a first sign-in. The page is not told of those, or it would read
 * everything twice.
 */
export class ShownState {
  readonly #changes: Changes
  readonly #askAgain: () => void
  #reading = 0
  /** How many changes there had been when the state was last made. */
  #has = 0

  constructor(changes: Changes, askAgain: () => void) {
    this.#changes = changes
    this.#askAgain = askAgain
  }

  /** `make` runs as soon as `read` has ended, with all that has changed by then. */
  async give<Read, State>(read: () => Promise<Read>, make: (read: Read) => State): Promise<State> {
    this.#reading++
    const found = await read().finally(() => {
      this.#reading--
    })
    this.#has = this.#changes.count
    return make(found)
  }

  changed(): void {
    if (this.#reading === 0 && this.#has < this.#changes.count) this.#askAgain()
  }
}
