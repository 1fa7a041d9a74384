import { isPromise } from '@quendal/design-system/press/outcome'
import { ACTION_LOCK_MAX_MS } from '@quendal/design-system/press/phases'
import { SEEN_AFTER_MS } from '@quendal/kit/presses/times'

interface Press {
  readonly job: string
  readonly at: number
}

/**
 * Keeps a press from doing what its person did not mean: the second click of a double click, which would send the same
 * text again, or do what the owner has put on the button meanwhile. The job is what the button says. `outdatePresses` is no help
 * here, since the button itself stays.
 */
export class SendGuard {
  #job: string
  #before: (Press & { readonly endedAt: number }) | undefined
  #press: (Press & { readonly byPointer: boolean }) | undefined
  #firstJobOfClick: string | undefined
  #key: { readonly job: string; readonly key: string } | undefined
  #lastSent: Press | undefined
  #onItsWay: { readonly since: number } | undefined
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
    this.#onItsWay = undefined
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
    return !isLaterClick && press.at - before.endedAt >= SEEN_AFTER_MS
  }

  sent(): void {
    this.#lastSent = { job: this.#job, at: this.#now() }
  }

  /** Told of what the owner answered to a send. While that is pending, the text may still stand in the field. */
  follow(work: unknown): void {
    if (!isPromise(work)) return
    const sending = { since: this.#now() }
    this.#onItsWay = sending
    const arrived = () => {
      if (this.#onItsWay === sending) this.#onItsWay = undefined
    }
    work.then(arrived, arrived)
  }

  textChanged(): void {
    this.#onItsWay = undefined
  }

  /** Whether a send now would only repeat the last one. */
  get repeats(): boolean {
    return this.#onItsWay !== undefined && this.#now() - this.#onItsWay.since < ACTION_LOCK_MAX_MS
  }
}
