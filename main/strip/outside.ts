import type { AccountState } from '../account'
import { isOwn, type PersonList } from '../app-list'
import { appKey, appOfKey, quickPointer } from '../pointer'
import { ACCOUNT_KEY, profileName, sessionIn } from '../profile-session'
import { appsWereNotRead, readOpened } from '../published-apps'
import type { Services } from '../services'
import { readOrganizationsOfPerson } from './organizations-of-person'

interface OutsideAppsHost extends Pick<Services, 'layer' | 'addresses' | 'signIn' | 'installed'> {
  readonly personList: PersonList
  readonly account: Pick<AccountState, 'now'>
  /** Whether the app's window shows a page of the app's own, and none of our screens. */
  readonly showsOwnPage: (key: string) => boolean
}

/** Whoever controls the network can keep the answer back for ever, and let a stranger's page through. */
const ANSWERS_WITHIN_MS = 2000

/** Which apps neither the person nor an organization of theirs has made. */
export class OutsideApps {
  readonly #host: OutsideAppsHost
  /** The organizations of apps whose stored answer doesn't tell them; "" for none. */
  readonly #companyIds = new Map<string, string>()
  /** By person, as it was last asked. */
  readonly #organizationsOf = new Map<string, readonly string[]>()
  /** Whose organizations the platform should have told by now. */
  #dueFor: string | null = null

  constructor(host: OutsideAppsHost) {
    this.#host = host
  }

  /** Tells it of any app by its key; nothing while that isn't known. */
  judge(): (key: string) => boolean | undefined {
    const { installed, personList, signIn, account, showsOwnPage } = this.#host
    // A copy for one app knows no list, and is that app's own.
    if (!signIn.accountWide) return () => false
    // Nobody has signed in here yet, so no organization is theirs. Our own screen asks them to do so in such a window too.
    if (installed.person() === null && !account.now.signedIn) return showsOwnPage
    const apps = personList.yourApps()
    const listed = new Map(apps.map((app) => [appKey(app.id), app]))
    const organizations = this.#organizationsOf.get(personList.listedFor ?? '')
    const isUntold = !organizations && personList.listedFor !== null && personList.listedFor === this.#dueFor
    return (key) => {
      const app = listed.get(key)
      // A company's client reads it above its portal too: any company can make anybody its client.
      if (app) return !isOwn(app)
      const company = this.#companyOf(key)
      // The platform has told the person's apps, and those that they have opened tell most of their organizations.
      if (isUntold && company !== null) {
        return !apps.some(({ id, companyMember }) => companyMember && this.#companyOfApp(id) === company)
      }
      // Before that is known, as without a network, the app may be one of their own.
      return organizations && company !== null ? !organizations.includes(company) : undefined
    }
  }

  /** Asks for what is missing to know it of this app. The person's list has just been read. `tell` is called when more is known. */
  async learn(key: string, tell: () => void): Promise<void> {
    const { layer, signIn, installed, personList } = this.#host
    // The list tells it of its own apps.
    if (!signIn.accountWide || !installed.get(key)?.answer || personList.yourApp(key)) return
    const noteDue = () => {
      this.#dueFor = personList.listedFor
      tell()
    }
    const cancelTimer = layer.clock.after(ANSWERS_WITHIN_MS, noteDue)
    // What fails is asked again the next time.
    await Promise.allSettled([this.#learnOrganizations(), this.#learnCompanyOf(key)])
    cancelTimer()
    noteDue()
  }

  async #learnOrganizations(): Promise<void> {
    const { layer, addresses } = this.#host
    const person = await sessionIn(this.#account, addresses.web, false, layer.clock)
    if (person)
      this.#organizationsOf.set(person.userId, await readOrganizationsOfPerson(layer, addresses, person.token))
  }

  async #learnCompanyOf(key: string): Promise<void> {
    const { layer, addresses, installed } = this.#host
    const { companyId, signInApp } = installed.get(key)?.answer ?? {}
    const id = appOfKey(key)
    // The person's own would be in their list.
    if (id && !companyId) this.#companyIds.set(id, '')
    if (!signInApp || this.#companyOfApp(signInApp) !== null) return
    const opened = await readOpened(layer, quickPointer(signInApp), addresses.web, () => {}, this.#account)
    this.#companyIds.set(signInApp, opened.companyId ?? '')
  }

  get #account() {
    return this.#host.layer.profile(profileName(ACCOUNT_KEY))
  }

  /** Null while it isn't known. A site names no organization, but the app through which it signs in. */
  #companyOf(key: string): string | null {
    const { signInApp, signInProblem: problem } = this.#host.installed.get(key)?.answer ?? {}
    // Its company could else take back its apps, and would be nobody's.
    if (problem && !appsWereNotRead({ problem })) return ''
    const id = signInApp ?? appOfKey(key)
    return id ? this.#companyOfApp(id) : null
  }

  #companyOfApp(id: string): string | null {
    return this.#host.installed.get(appKey(id))?.answer?.companyId ?? this.#companyIds.get(id) ?? null
  }
}
