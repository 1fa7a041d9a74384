import { messageOf } from '@quendal/desktop-plumbing/message-of'
import { parseJson } from '@quendal/kit/parse-json'
import { type Fields, fieldsOf, filledText } from '../outside-values'
import type { AccountProfile } from './account-profile'
import {
  canMakeApps,
  type ListedApp,
  listedFromMine,
  makerFrom,
  offeredOnTheHome,
  type Starter,
  startersFromMine,
} from './listed-apps'
import { type Answer, fieldsIn } from './profile-requests'
import type { SignOuts } from './sign-outs'

const APPS_PATH = '/api/company-app/apps'

/** How a read of the list ended. "refused" means that nobody is signed in; "failed" never does. */
export type ListRead = 'listed' | 'refused' | 'failed'

/** What the reads so far have given besides the rows. It is replaced whole, when a read ends. */
interface LastRead {
  readonly listRead: ListRead
  readonly builder: string | null
  readonly starters: readonly Starter[]
  readonly canBuild: boolean
}

const NOTHING_READ: LastRead = { listRead: 'refused', builder: null, starters: [], canBuild: true }

/** The apps that the platform has given the person of the account profile. */
export class AppList {
  readonly #account: AccountProfile
  readonly #signOuts: SignOuts
  readonly #onUnknownSection: (section: string) => void
  #last = NOTHING_READ
  #reading: Promise<readonly ListedApp[] | null> | null = null

  constructor(account: AccountProfile, signOuts: SignOuts, onUnknownSection: (section: string) => void) {
    this.#account = account
    this.#signOuts = signOuts
    this.#onUnknownSection = onUnknownSection
  }

  get last(): LastRead {
    return this.#last
  }

  /** The rows that the home is offered, or null. Callers share the read under way. */
  read(): Promise<readonly ListedApp[] | null> {
    this.#reading ??= this.#readForWhoeverIsSignedIn()
    return this.#reading
  }

  forget(): void {
    this.#last = NOTHING_READ
  }

  openSuggestion(suggestion: string): Promise<{ readonly id: string } | { readonly why: string }> {
    return this.#signOuts.between(async (signal) => {
      try {
        const answer = await this.#account.ask({ method: 'POST', path: APPS_PATH, json: { suggestion }, signal })
        const made = fieldsIn(answer.body)
        const id = answer.status === 200 ? filledText(made.id) : null
        return id === null ? { why: filledText(made.error) ?? `Couldn’t make this app (${answer.status}).` } : { id }
      } catch (failure) {
        return { why: `Couldn’t reach Quendal (${messageOf(failure)}).` }
      }
    })
  }

  async #readForWhoeverIsSignedIn(): Promise<readonly ListedApp[] | null> {
    for (;;) {
      const { untilChanged } = this.#account
      const read = await this.#signOuts.between(() => this.#ask(untilChanged))
      if (untilChanged.aborted || !read.samePerson) continue
      this.#reading = null
      try {
        return this.#take(read.answer)
      } catch {
        // Whoever hears of an unknown section may fail, and no caller expects a rejection.
        return this.#take(null)
      }
    }
  }

  /** The person is looked at as well, since a page in the account profile can sign in without our knowing. */
  async #ask(signal: AbortSignal) {
    const before = await this.#account.readableSession()
    // No answer is a failed read, and the callers say so.
    const answer = await this.#account.ask({ method: 'GET', path: `${APPS_PATH}?mine=1`, signal }).catch(() => null)
    const after = await this.#account.readableSession()
    return { answer, samePerson: before?.userId === after?.userId }
  }

  #take(answer: Answer | null): readonly ListedApp[] | null {
    const mine = answer?.status === 200 ? mineIn(answer.body) : {}
    if (!Array.isArray(mine.apps)) {
      const refused = answer !== null && [401, 403].includes(answer.status) && !answer.securityCheck
      this.#last = { ...this.#last, listRead: refused ? 'refused' : 'failed', starters: [] }
      return null
    }
    const rows = listedFromMine(mine.apps, mine.suggested, this.#onUnknownSection)
    this.#last = {
      listRead: 'listed',
      builder: makerFrom(mine),
      starters: startersFromMine(mine.starters),
      canBuild: canMakeApps(mine, rows),
    }
    return rows.filter(offeredOnTheHome)
  }
}

/** An older web site answers the bare list. */
function mineIn(body: string): Fields {
  const json = parseJson(body)
  return Array.isArray(json) ? { apps: json } : fieldsOf(json)
}
