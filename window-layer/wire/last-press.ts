import { PRESS_LASTS_MS } from '../../shared/kit/input/presses/times'

/**
 * One press, one act. Whatever leaves a page, or takes something from the person, is paid for by their press in that
 * very page, which is a few seconds old at most and whose window has stayed in front.
 */
export class LastPress {
  #at = Number.NEGATIVE_INFINITY
  /** Of any press or key, also one that only types. */
  #usedAt = Number.NEGATIVE_INFINITY
  /** What the page has asked a server for at that press. */
  #awaited: string | null = null
  /** When it came, as a file. */
  #fileAt = Number.NEGATIVE_INFINITY

  note(now: number): void {
    this.#at = now
    this.#usedAt = Math.max(this.#usedAt, now)
    this.#awaited = null
    this.#fileAt = Number.NEGATIVE_INFINITY
  }

  /** The window has gone behind another: what the page does from there is no longer meant. */
  forget(): void {
    this.#at = Number.NEGATIVE_INFINITY
    this.#usedAt = Number.NEGATIVE_INFINITY
  }

  /** Whether the person is using the page. That is enough for what one key ends again, and uses up no press. */
  isInUse(now: number, since = Number.NEGATIVE_INFINITY): boolean {
    return this.#usedAt >= since && now - this.#usedAt <= PRESS_LASTS_MS
  }

  /** Returns whether there is a press that pays, which then has paid. */
  take(now: number): boolean {
    const pays = this.#pays(now)
    if (pays) this.note(Number.NEGATIVE_INFINITY)
    return pays
  }

  /** A file that came late is paid for by the press that asked for it, which pays for nothing else by then. */
  takeForFile(now: number): boolean {
    this.#at = Math.max(this.#at, this.#fileAt)
    return this.take(now)
  }

  /** The page goes to an address, which may turn out to be a file that its server takes a while to make. */
  requested(address: string, isRedirect: boolean, now: number): void {
    if (this.#pays(now) || (isRedirect && this.#awaited !== null)) this.#awaited = address
  }

  /** A file was asked for in time, however late it comes, unless the person has gone on to something else. */
  answered(address: string, isFile: boolean, now: number): void {
    if (address !== this.#awaited) return
    this.#awaited = null
    if (isFile) this.#fileAt = now
  }

  typed(now: number): void {
    this.#usedAt = now
    this.#awaited = null
  }

  #pays(now: number): boolean {
    return now - this.#at <= PRESS_LASTS_MS
  }
}
