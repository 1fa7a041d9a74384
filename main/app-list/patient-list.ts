import type { Clock } from '@quendal/window-layer/port'
import type { PersonList, PersonListRead } from './person-list'

const SLOW_AFTER_MS = 1000

/** Reads the list for a page that must show something while the platform is silent. */
export class PatientList {
  readonly #list: Pick<PersonList, 'read'>
  readonly #clock: Clock
  readonly #onLate: () => void
  /** The read that was last given up on. */
  #slow: Promise<PersonListRead> | null = null

  constructor(list: Pick<PersonList, 'read'>, clock: Clock, onLate: () => void) {
    this.#list = list
    this.#clock = clock
    this.#onLate = onLate
  }

  /**
   * Null when the platform takes long, and the page has something to show by then. `onLate` tells of the outcome, which
   * the next call then returns.
   */
  async read(canShow: () => boolean): Promise<PersonListRead | null> {
    const reading = this.#slow ?? this.#list.read()
    this.#slow = null
    const slow = Promise.withResolvers<null>()
    const cancelTimer = this.#clock.after(SLOW_AFTER_MS, () => canShow() && slow.resolve(null))
    const read = await Promise.race([reading, slow.promise]).finally(cancelTimer)
    if (read) return read
    this.#slow = reading
    void reading.then(() => {
      if (this.#slow === reading) this.#onLate()
    })
    return null
  }
}
