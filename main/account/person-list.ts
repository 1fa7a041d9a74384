import { appKey } from '../pointer'
import { inYourApps, type ListedApp, type QuickSignIn } from '../sign-in'

/** A list together with whose it is: apps are removed by it, so it must never be taken for another person's. */
export interface PersonListRead {
  readonly person: string | null
  /** Null when it was not read. */
  readonly list: readonly ListedApp[] | null
  /** The platform gave no answer, as opposed to saying that nobody is signed in. */
  readonly failed: boolean
}

/** The apps that the platform has given the person, as they were last read. */
export class PersonList {
  readonly #signIn: Pick<QuickSignIn, 'person' | 'myApps' | 'listRead'>
  #listed: readonly ListedApp[] = []
  #listedFor: string | null = null

  constructor(signIn: Pick<QuickSignIn, 'person' | 'myApps' | 'listRead'>) {
    this.#signIn = signIn
  }

  /** Suggestions included. */
  get listed(): readonly ListedApp[] {
    return this.#listed
  }

  /** The person's own: no suggestions. */
  yourApps(): ListedApp[] {
    return this.#listed.filter(inYourApps)
  }

  yourApp(key: string): ListedApp | undefined {
    return this.yourApps().find(({ id }) => appKey(id) === key)
  }

  /** A read that fails leaves the last list standing, but only for the person whose list it is. */
  async read(): Promise<PersonListRead> {
    const before = await this.#person()
    if (before !== this.#listedFor) this.forget()
    const rows = await this.#signIn.myApps()
    const failed = this.#signIn.listRead === 'failed'
    const person = await this.#person()
    const list = person === before ? rows : null
    if (list || person !== this.#listedFor) this.#listed = list ?? []
    this.#listedFor = person
    return { person, list, failed: list === null && (failed || person !== before) }
  }

  forget(): void {
    this.#listed = []
  }

  /** Cookies that cannot be read name nobody. */
  #person(): Promise<string | null> {
    return this.#signIn.person().catch(() => null)
  }
}
