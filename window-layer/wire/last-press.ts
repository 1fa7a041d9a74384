/** Long enough for a page that asks its server before it acts. */
const PRESS_LASTS_MS = 5000

/**
 * One press, one act. Whatever leaves a page, or takes something from the person, is paid for by their press in that
 * very page, which is a few seconds old at most and whose window has stayed in front.
 */
export class LastPress {
  #at = Number.NEGATIVE_INFINITY

  note(now: number): void {
    this.#at = now
  }

  /** The window has gone behind another: what the page does from there is no longer meant. */
  forget(): void {
    this.#at = Number.NEGATIVE_INFINITY
  }

  /** Returns whether there is a press that pays, which then has paid. */
  take(now: number): boolean {
    const pays = now - this.#at <= PRESS_LASTS_MS
    this.forget()
    return pays
  }
}
