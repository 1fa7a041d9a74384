import type { ListedApp, PersonList } from '../app-list'
import { appKey, appOfKey, quickPointer } from '../pointer'
import { ACCOUNT_KEY, profileName } from '../profile-session'
import { appsWereNotRead, readOpened } from '../published-apps'
import { statusOf } from '../requests'
import type { Services } from '../services'

interface OutsideAppsHost extends Pick<Services, 'layer' | 'addresses' | 'signIn' | 'installed'> {
  readonly personList: PersonList
}

interface OwnCompany {
  readonly apps: readonly ListedApp[]
  readonly ids: readonly string[]
}

// Without an organization, an app is the person's own, or somebody has shared theirs.
const isOwn = ({ company, companyMember, section }: ListedApp): boolean =>
  company === '' ? section?.trim().toLowerCase() !== 'shared' : companyMember === true

/** Which apps neither the person nor an organization of theirs has made. */
export class OutsideApps {
  readonly #host: OutsideAppsHost
  /** The organizations of apps whose stored answer doesn't tell them. Null where the platform did not say; "" for none. */
  readonly #companyIds = new Map<string, string | null>()

  constructor(host: OutsideAppsHost) {
    this.#host = host
  }

  /** Tells it of any app by its key, as far as is known now. */
  judge(): (key: string) => boolean {
    const { installed, personList } = this.#host
    const listed = new Map(personList.yourApps().map((app) => [appKey(app.id), app]))
    const own = this.#ownCompanies()
    // Before the list is there, as without a network, an app may be one of their own.
    const isKnown = personList.isRead && own.every(({ ids }) => ids.length > 0)
    return (key) => {
      const app = listed.get(key)
      const answer = installed.get(key)?.answer
      const isForClients = (app ?? answer)?.kind === 'portal' || answer?.signInApp !== undefined
      // Whoever is only a company's client would be told so above its site and each of its portals.
      if (isForClients && own.length === 0) return false
      return app ? !isOwn(app) : isKnown && this.#isOfNoneOf(own, key)
    }
  }

  /** Asks for what is missing to know it of an app that isn't in the person's list, which has just been read. */
  async learn(key: string): Promise<void> {
    const { layer, addresses, signIn, installed, personList } = this.#host
    const answer = installed.get(key)?.answer
    if (!answer || personList.yourApp(key)) return
    const profile = signIn.accountWide ? layer.profile(profileName(ACCOUNT_KEY)) : null
    const askFor = async (id: string) => {
      try {
        const { companyId } = await readOpened(layer, quickPointer(id), addresses.web, () => {}, profile)
        this.#companyIds.set(id, companyId)
      } catch (failure) {
        // Without a response it is asked again the next time.
        if (statusOf(failure) !== null) this.#companyIds.set(id, null)
      }
    }
    const { companyId, signInApp } = answer
    const id = appOfKey(key)
    // The person's own would be in their list.
    if (id && !companyId) this.#companyIds.set(id, '')
    if (signInApp && !this.#companyOfApp(signInApp)) await askFor(signInApp)
    const own = this.#ownCompanies()
    if (!this.#isOfNoneOf(own, key)) return
    const unknown = own.filter(({ ids }) => ids.length === 0)
    const unasked = unknown.flatMap(({ apps }) => apps.find(({ id }) => !this.#companyIds.has(id)) ?? [])
    await Promise.all(unasked.map(({ id }) => askFor(id)))
  }

  #isOfNoneOf(own: readonly OwnCompany[], key: string): boolean {
    const company = this.#companyOf(key)
    return company !== null && !own.some(({ ids }) => ids.includes(company))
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

  /** The person's organizations. The list has only their names, which others can take; their apps tell the ids. */
  #ownCompanies(): OwnCompany[] {
    const { personList } = this.#host
    const idOf = ({ id }: ListedApp) => this.#companyOfApp(id) || []
    const byName = Map.groupBy(
      personList.yourApps().filter(({ companyMember }) => companyMember),
      ({ company }) => company,
    )
    return [...byName.values()].map((apps) => ({ apps, ids: apps.flatMap(idOf) }))
  }
}
