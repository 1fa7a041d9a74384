import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { messageOf } from '@quendal/kit/message-of'
import { parseJson } from '@quendal/kit/parse-json'
import { type Fields, fieldsIn, fieldsOf, filledText } from '../outside-values'
import {
  canMakeApps,
  type ListedApp,
  listedFromMine,
  makerFrom,
  offeredOnTheHome,
  type Starter,
  startersFromMine,
} from './listed-apps'

const APPS_PATH = '/api/company-app/apps'
/** Where the platform lists the apps of whoever asks. It refuses to do so for nobody. */
export const MY_APPS_PATH = `${APPS_PATH}?mine=1`

interface SiteResponse {
  readonly status: number
  readonly body: string
  /** A check in front of the web site has responded in its place. */
  readonly securityCheck: boolean
}

interface ListAccount {
  /** Aborted when the account is next signed in or out. */
  readonly untilChanged: AbortSignal
  readableSession(): Promise<{ readonly userId: string } | null>
  ask(request: {
    readonly method: 'GET' | 'POST'
    readonly path: string
    readonly json?: unknown
    readonly signal: AbortSignal
  }): Promise<SiteResponse>
}

interface SignOuts {
  /** Aborted when the next sign-out begins. */
  readonly untilNext: AbortSignal
}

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

export interface NotMade {
  /** For the person. */
  readonly why: string
  /** For the error ledger, where there is more to say. */
  readonly detail?: string
}

/** The apps that the platform has given the person of the account profile. */
export class AppList {
  readonly #account: ListAccount
  readonly #signOuts: SignOuts
  readonly #onUnknownSection: (section: string) => void
  #last = NOTHING_READ
  #reading: Promise<readonly ListedApp[] | null> | null = null

  constructor(account: ListAccount, signOuts: SignOuts, onUnknownSection: (section: string) => void) {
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

  async openSuggestion(suggestion: string): Promise<{ readonly id: string } | NotMade> {
    const signal = this.#signOuts.untilNext
    try {
      const { status, body } = await this.#account.ask({
        method: 'POST',
        path: APPS_PATH,
        json: { suggestion },
        signal,
      })
      const made = fieldsIn(body)
      const id = status === 200 ? filledText(made.id) : null
      return id === null ? { why: filledText(made.error) ?? `Couldn’t make this app (${status}).` } : { id }
    } catch (failure) {
      const reason = peopleErrorSentence(failure, null, { card: true })
      return { why: `Couldn’t reach Quendal (${reason}).`, detail: messageOf(failure) }
    }
  }

  async #readForWhoeverIsSignedIn(): Promise<readonly ListedApp[] | null> {
    for (;;) {
      const { untilChanged } = this.#account
      const read = await this.#ask(untilChanged)
      if (untilChanged.aborted || !read.samePerson) continue
      this.#reading = null
      try {
        return this.#take(read.response)
      } catch {
        // The listener for unknown sections may have thrown, and no caller expects a rejection.
        return this.#take(null)
      }
    }
  }

  /** The person is looked at as well, since a page in the account profile can sign in without our knowing. */
  async #ask(signal: AbortSignal) {
    const before = await this.#account.readableSession()
    // A read without a response counts as failed, and the callers tell the person.
    const response = await this.#account.ask({ method: 'GET', path: MY_APPS_PATH, signal }).catch(() => null)
    const after = await this.#account.readableSession()
    return { response, samePerson: before?.userId === after?.userId }
  }

  #take(response: SiteResponse | null): readonly ListedApp[] | null {
    const mine = response?.status === 200 ? mineIn(response.body) : {}
    if (!Array.isArray(mine.apps)) {
      this.#last = { ...this.#last, listRead: isRefused(response) ? 'refused' : 'failed', starters: [] }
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

/** Whether the platform clearly says that nobody is signed in. A request without a response says nothing. */
export function isRefused(response: Pick<SiteResponse, 'status' | 'securityCheck'> | null): boolean {
  return response !== null && [401, 403].includes(response.status) && !response.securityCheck
}

/** An older web site sends the bare list. */
function mineIn(body: string): Fields {
  const json = parseJson(body)
  return Array.isArray(json) ? { apps: json } : fieldsOf(json)
}
