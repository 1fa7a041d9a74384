/** Other browsers take no longer ones either. */
const LONGEST = 2_000_000
/** A file that a page has made may lie in its address. */
const LONGEST_WITH_DATA = 64_000_000
const MOST_LETTERS = 32_000_000
const COUNT_FOR_MS = 10_000

/**
 * How much a page may say in addresses. Each goes through the process of all windows and on to the desktop process, so a
 * page that makes them of millions of letters would have every window stand still.
 */
export class AddressBudget {
  #letters = 0
  #countingSince = Number.NEGATIVE_INFINITY

  /** `now` in milliseconds, by a clock that nobody can set. */
  takes(address: string, now: number): boolean {
    if (address.length > (address.startsWith('data:') ? LONGEST_WITH_DATA : LONGEST)) return false
    if (now - this.#countingSince > COUNT_FOR_MS) {
      this.#letters = 0
      this.#countingSince = now
    }
    const hasRoom = this.#letters < MOST_LETTERS
    this.#letters += address.length
    return hasRoom
  }
}
