import { setImmediate as nextTurn } from 'node:timers/promises'

/** Knows whether anything is still going on between the desktop process and the fake host. */
export class Activity {
  readonly #running = new Set<Promise<unknown>>()
  #begun = 0

  /** Work that ends without a test's help. */
  track<Result>(work: Promise<Result>): Promise<Result> {
    const forget = () => void this.#running.delete(ended)
    const ended: Promise<void> = work.then(forget, forget)
    this.#running.add(ended)
    this.#begun++
    return work
  }

  /** Ends after a whole turn of the event loop in which nothing ran or began. */
  readonly quiet = async (): Promise<void> => {
    for (let seen = -1; seen !== this.#begun || this.#running.size > 0; ) {
      await Promise.all(this.#running)
      seen = this.#begun
      await nextTurn()
    }
  }
}
