import type { Clock } from '@quendal/window-layer/port'
import type { PersonList, PersonListRead } from './person-list'

const SLOW_AFTER_MS = 1000

/** Reads the list for a page that must show something while the platform is silent. */
export class PatientList {
  readonly #list: Pick<PersonList, 'read'>
  readonly #clock: Clock
  readonly #tellPage: () => boolean
  /** The read that was last given up on. */
  #slow: Promise<PersonListRead> | null = null

  /** `tellPage` tells the page that a late outcome has come. False: it is closed by now. */
  constructor(list: Pick<PersonList, 'read'>, clock: Clock, tellPage: () => boolean) {
    this.#list = list
    this.#clock = clock
    this.#tellPage = tellPage
  }

  /**
   * Null when the platform takes long, and the page has something to show by then. It is told of the outcome, which the
   * next call then returns.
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
      // By the next opening, the person may have signed out.
      if (this.#slow === reading && !this.#tellPage()) this.#slow = null
    })
    return null
  }
}
