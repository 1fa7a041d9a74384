/** Long enough for a page that asks its server before it acts. */
const PRESS_LASTS_MS = 5000

/**
 * One press, one act. Whatever leaves a page, or takes something from the person, is paid for by their press in that
 * very page, which is a few seconds old at most and whose window has stayed in front.
 */
export class LastPress {
  #at = Number.NEGATIVE_INFINITY
  #awaitsAnswer = false

  note(now: number): void {
    this.#at = now
    this.#awaitsAnswer = false
  }

  /** The window has gone behind another: what the page does from there is no longer meant. */
  forget(): void {
    this.#at = Number.NEGATIVE_INFINITY
    this.#awaitsAnswer = false
  }

  /** The page asks its server for something, which may be a file that takes a while to make. */
  awaitAnswer(now: number): void {
    this.#awaitsAnswer ||= this.#pays(now)
  }

  /** The answer is a file. It was asked for in time, unless the person has typed something since. */
  answered(now: number): void {
    if (this.#awaitsAnswer) this.note(now)
  }

  typed(): void {
    this.#awaitsAnswer = false
  }

  /** Returns whether there is a press that pays, which then has paid. */
  take(now: number): boolean {
    const pays = this.#pays(now)
    this.forget()
    return pays
  }

  #pays(now: number): boolean {
    return now - this.#at <= PRESS_LASTS_MS
  }
}
