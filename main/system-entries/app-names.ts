import { nameAtAGlance } from '@quendal/kit/name-as-seen'
import type { PersonList } from '../app-list'
import type { InstalledApps } from '../installed-apps'
import { appKey } from '../pointer'
import { entryNames, type NamedApp } from './entry-name'

interface AppNamesHost {
  readonly installed: InstalledApps
  readonly personList: PersonList
}

/** The names under which the system and the menus know the apps. Apps of one name are told apart there. */
export class AppNames {
  readonly #host: AppNamesHost

  constructor(host: AppNamesHost) {
    this.#host = host
  }

  entryNameOf(key: string, name: string): string {
    return this.entryNames()(key, name)
  }

  /** The same for many apps, with one look at them all. */
  entryNames(): (key: string, name: string) => string {
    const all = this.#namedApps()
    const nameOf = entryNames(all)
    const companies = new Map(all.map(({ key, company }) => [key, company]))
    return (key, name) => nameOf({ key, name, company: companies.get(key) })
  }

  /** The other apps that may be called otherwise because of this one. What tells them apart stands behind their names. */
  twinsOf(key: string, name: string): NamedApp[] {
    const own = nameAtAGlance(name)
    const isLike = (other: string) => other.startsWith(own) || own.startsWith(other)
    return this.#namedApps().filter((app) => app.key !== key && isLike(nameAtAGlance(app.name)))
  }

  #namedApps(): NamedApp[] {
    const { installed, personList } = this.#host
    const named = new Map<string, NamedApp>()
    for (const { id, name, company } of personList.yourApps()) named.set(appKey(id), { key: appKey(id), name, company })
    for (const app of installed.all()) {
      const { key, answer } = app
      named.set(key, { key, name: installed.shownName(app), company: answer?.companyName ?? named.get(key)?.company })
    }
    return [...named.values()]
  }
}
