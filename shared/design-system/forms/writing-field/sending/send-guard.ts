/** A press that began so soon after the button got a new label was meant for the old one. */
export const SEND_RELABEL_GUARD_MS = 400

interface Press {
  readonly job: string
  readonly at: number
}

/**
 * Keeps a press from doing what its person did not mean: the second click of a double click, after the owner has put
 * another action on the button. The job is what the button says.
 */
export class SendGuard {
  #job: string
  #before: (Press & { readonly endedAt: number }) | undefined
  #press: (Press & { readonly byPointer: boolean }) | undefined
  #firstJobOfClick: string | undefined
  #key: { readonly job: string; readonly key: string } | undefined
  #lastSent: Press | undefined
  readonly #now: () => number

  constructor(job: string, now: () => number = () => performance.now()) {
    this.#job = job
    this.#now = now
  }

  get job(): string {
    return this.#job
  }

  setJob(job: string): void {
    if (job === this.#job) return
    this.#before = { job: this.#job, at: this.#now(), endedAt: this.#now() }
    this.#job = job
  }

  pointerDown(): void {
    this.#press = { job: this.#job, at: this.#now(), byPointer: true }
  }

  mouseDown(clicks: number): void {
    // The pointer's record is of the same press, and older.
    if (!this.#press?.byPointer) this.#press = { job: this.#job, at: this.#now(), byPointer: false }
    else this.#press = { ...this.#press, byPointer: false }
    if (clicks <= 1) this.#firstJobOfClick = this.#press.job
  }

  keyDown(key: string, repeat: boolean): void {
    if (!repeat && (key === 'Enter' || key === ' ')) this.#key = { job: this.#job, key }
  }

  keyUp(key: string): void {
    if (key === 'Enter') this.#key = undefined
  }

  blur(): void {
    this.#key = undefined
  }

  /** Whether the click may send. A click without a count is the keyboard's, or a screen reader's. */
  allows(clicks: number): boolean {
    if (clicks === 0) {
      const key = this.#key
      if (key?.key === ' ') this.#key = undefined
      return !key || key.job === this.#job
    }
    const press = this.#press
    if (!press) return clicks <= 1
    if (press.job !== this.#job) return false
    const before = this.#before
    const sentBeforeTheChange =
      before !== undefined && this.#lastSent?.job === before.job && this.#lastSent.at <= before.endedAt
    if (!sentBeforeTheChange) return true
    const isLaterClick = clicks >= 2 && this.#firstJobOfClick !== this.#job
    return !isLaterClick && press.at - before.endedAt >= SEND_RELABEL_GUARD_MS
  }

  sent(): void {
    this.#lastSent = { job: this.#job, at: this.#now() }
  }
}
