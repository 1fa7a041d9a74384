const WINDOW_MS = 1000
const MOST_CHANGES = 60

/** Counts the changes of one value, and says once when they come as fast as a part draws that publishes on every render. */
export class StormGuard {
  #since = Number.NEGATIVE_INFINITY
  #changes = 0
  #isMuted = false

  /** True for the change that is one too many. */
  isStorm(): boolean {
    if (this.#isMuted) return false
    const now = performance.now()
    if (now - this.#since > WINDOW_MS) {
      this.#since = now
      this.#changes = 0
    }
    this.#changes += 1
    this.#isMuted = this.#changes > MOST_CHANGES
    return this.#isMuted
  }
}
