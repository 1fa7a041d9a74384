import { isDeepStrictEqual } from 'node:util'
import { appKey } from '../pointer'
import type { ListRead } from './app-list'
import { inYourApps, type ListedApp } from './listed-apps'

/** A list together with whose it is: apps are removed by it, so it must never be taken for another person's. */
export interface PersonListRead {
  readonly person: string | null
  /** Null when it was not read. */
  readonly list: readonly ListedApp[] | null
  /** The platform did not respond, as opposed to saying that nobody is signed in. */
  readonly failed: boolean
}

interface PersonListHost {
  /** Who is signed in to the account. */
  person(): Promise<string | null>
  /** Null is no list, and `listRead` then says why. */
  myApps(): Promise<readonly ListedApp[] | null>
  readonly listRead: ListRead
}

interface PersonListEvents {
  readonly onChanged?: () => void
  /** Hears at each read who is signed in, before the list comes. That can take long. */
  readonly onPerson?: (person: string | null) => void
}

/** The apps that the platform has given the person, as they were last read. */
export class PersonList {
  readonly #host: PersonListHost
  readonly #events: PersonListEvents
  /** Null until it is read. */
  #listed: readonly ListedApp[] | null = null
  #listedFor: string | null = null

  constructor(host: PersonListHost, events: PersonListEvents = {}) {
    this.#host = host
    this.#events = events
  }

  /** Suggestions included. */
  get listed(): readonly ListedApp[] {
    return this.#listed ?? []
  }

  /** The person's own: no suggestions. */
  yourApps(): ListedApp[] {
    return this.listed.filter(inYourApps)
  }

  yourApp(key: string): ListedApp | undefined {
    return this.yourApps().find(({ id }) => appKey(id) === key)
  }

  /** A read that fails leaves the last list standing, but only for the person whose list it is. */
  async read(): Promise<PersonListRead> {
    const before = await this.#person()
    if (before !== this.#listedFor) this.forget()
    this.#events.onPerson?.(before)
    if (before === null) return { person: null, list: null, failed: false }
    const rows = await this.#host.myApps()
    const failed = this.#host.listRead === 'failed'
    const person = await this.#person()
    const list = person === before ? rows : null
    const isOthers = person !== this.#listedFor
    this.#listedFor = person
    if (list || isOthers) this.#setListed(list)
    return { person, list, failed: list === null && (failed || person !== before) }
  }

  forget(): void {
    this.#setListed(null)
  }

  #setListed(rows: readonly ListedApp[] | null): void {
    if (isDeepStrictEqual(rows, this.#listed)) return
    this.#listed = rows
    this.#events.onChanged?.()
  }

  /** When the cookies cannot be read, nobody counts as signed in. */
  #person(): Promise<string | null> {
    return this.#host.person().catch(() => null)
  }
}
