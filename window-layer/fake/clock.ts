import { setImmediate as nextTurn } from 'node:timers/promises'
import type { CancelTimer, Clock } from '../port'

interface Timer {
  due: number
  readonly period: number | null
  readonly run: () => void
}

/** A clock that stands still until a test moves it. */
export class FakeClock implements Clock {
  #now: number
  readonly #timers = new Set<Timer>()

  constructor(now = Date.UTC(2030, 0, 15, 12)) {
    this.#now = now
  }

  now(): number {
    return this.#now
  }

  after(ms: number, run: () => void): CancelTimer {
    return this.#add({ due: this.#now + Math.max(ms, 0), period: null, run })
  }

  every(ms: number, run: () => void): CancelTimer {
    const period = Math.max(ms, 1)
    return this.#add({ due: this.#now + period, period, run })
  }

  /** How many timers are set and have neither run nor been cancelled. */
  get pendingTimers(): number {
    return this.#timers.size
  }

  /** Moves on, running each timer at its own moment (also those set on the way), and promises in between. */
  async advance(ms: number): Promise<void> {
    const end = this.#now + ms
    await nextTurn()
    for (let timer = this.#firstDue(end); timer; timer = this.#firstDue(end)) {
      this.#now = Math.max(this.#now, timer.due)
      if (timer.period === null) this.#timers.delete(timer)
      else timer.due = this.#now + timer.period
      timer.run()
      await nextTurn()
    }
    this.#now = Math.max(this.#now, end)
  }

  /** Sets the time of day, as a person or a wake from sleep does: timers keep the time they had left. */
  jumpTo(now: number): void {
    for (const timer of this.#timers) timer.due += now - this.#now
    this.#now = now
  }

  #add(timer: Timer): CancelTimer {
    this.#timers.add(timer)
    return () => void this.#timers.delete(timer)
  }

  #firstDue(end: number): Timer | undefined {
    let first: Timer | undefined
    for (const timer of this.#timers) if (timer.due <= end && (!first || timer.due < first.due)) first = timer
    return first
  }
}
