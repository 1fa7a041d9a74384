import type { CancelTimer, Clock } from '../../port'

/** How long a load waits for the first word of its server. The engine itself waits for minutes. */
export class Patience {
  readonly #clock: Clock
  readonly #usualLimitMs: number | undefined
  #limitMs: number | undefined
  #cancelTimer: CancelTimer | null = null
  /** Whether the load was given up, and has yet to end. */
  #gaveUp = false

  constructor(clock: Clock, limitMs: number | undefined) {
    this.#clock = clock
    this.#usualLimitMs = limitMs
    this.#limitMs = limitMs
  }

  /** For the load that is about to begin, with all its redirects. */
  setLimit(limitMs = this.#usualLimitMs): void {
    this.#limitMs = limitMs
  }

  /** Begins anew with each step of a load, as a redirect is a word of the server too. */
  begin(giveUp: () => void): void {
    this.end()
    if (this.#limitMs === undefined) return
    this.#cancelTimer = this.#clock.after(this.#limitMs, () => {
      this.#cancelTimer = null
      this.#gaveUp = true
      giveUp()
    })
  }

  /** Returns whether the load had been given up. */
  end(): boolean {
    const gaveUp = this.#gaveUp
    this.#cancelTimer?.()
    this.#cancelTimer = null
    this.#gaveUp = false
    return gaveUp
  }
}
