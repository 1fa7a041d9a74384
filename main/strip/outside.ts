import type { AccountState } from '../account'
import { isOwn, type PersonList } from '../app-list'
import { appKey, appOfKey, quickPointer } from '../pointer'
import { ACCOUNT_KEY, profileName, sessionIn } from '../profile-session'
import { appsWereNotRead, readOpened } from '../published-apps'
import type { Services } from '../services'
import { type CompaniesOfPerson, readCompaniesOfPerson } from './companies-of-person'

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
  readonly #companiesOf = new Map<string, CompaniesOfPerson>()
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
    const companies = this.#companiesOf.get(personList.listedFor ?? '')
    const isUntold = !companies && personList.listedFor !== null && personList.listedFor === this.#dueFor
    const isMember = companies ? companies.memberOf.length > 0 : apps.some(({ companyMember }) => companyMember)
    return (key) => {
      const app = listed.get(key)
      if (app && isOwn(app)) return false
      const answer = installed.get(key)?.answer
      const isForClients = (app ?? answer)?.kind === 'portal' || answer?.signInApp !== undefined
      // Whoever is only a company's client would be told so above its site and each of its portals.
      const isForThem = isForClients && !isMember
      if (app && !isForThem) return true
      const company = this.#companyOf(key)
      // The platform has told the person's apps, and those that they have opened tell most of their organizations.
      if (isUntold && company !== null && !isForThem) {
        return !apps.some(({ id, companyMember }) => companyMember && this.#companyOfApp(id) === company)
      }
      // Before that is known, as without a network, the app may be one of their own.
      if (!companies || company === null) return undefined
      return !companies.memberOf.includes(company) && !(isForThem && companies.clientOf.includes(company))
    }
  }

  /** Asks for what is missing to know it of this app. The person's list has just been read. `tell` is called when more is known. */
  async learn(key: string, tell: () => void): Promise<void> {
    const { layer, signIn, installed, personList } = this.#host
    const app = personList.yourApp(key)
    if (!signIn.accountWide || !installed.get(key)?.answer || (app && isOwn(app))) return
    const noteDue = () => {
      this.#dueFor = personList.listedFor
      tell()
    }
    const cancelTimer = layer.clock.after(ANSWERS_WITHIN_MS, noteDue)
    // What fails is asked again the next time.
    await Promise.allSettled([this.#learnCompanies(), this.#learnCompanyOf(key)])
    cancelTimer()
    noteDue()
  }

  async #learnCompanies(): Promise<void> {
    const { layer, addresses } = this.#host
    const person = await sessionIn(this.#account, addresses.web, false, layer.clock)
    if (person) this.#companiesOf.set(person.userId, await readCompaniesOfPerson(layer, addresses, person.token))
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
