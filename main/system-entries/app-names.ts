import { nameAtAGlance } from '@quendal/kit/name-as-seen'
import type { PersonList } from '../app-list'
import type { InstalledApps } from '../installed-apps'
import { appKey } from '../pointer'
import { entryNames, type NamedApp } from './entry-name'

interface AppNamesHost {
  readonly installed: InstalledApps
  readonly personList: PersonList
}

/** What apps are called where their names stand alone. Apps of one name are told apart there. */
export class AppNames {
  readonly #host: AppNamesHost

  constructor(host: AppNamesHost) {
    this.#host = host
  }

  entryNameOf(key: string): string {
    return this.entryNames()(key)
  }

  /** An app that was never opened, and is not in the person's list, has no name yet. */
  windowTitleOf(key: string): string {
    const { installed, personList } = this.#host
    const hasName = installed.get(key)?.name || personList.yourApp(key)?.name
    return hasName ? this.entryNameOf(key) : 'My Orvek'
  }

  /** The same for many apps, with one look at them all. */
  entryNames(): (key: string) => string {
    const nameOf = entryNames(this.#namedApps())
    return (key) => nameOf(key) ?? 'App'
  }

  /** The other apps that may be called otherwise because of this one. What tells them apart can stand behind their names. */
  twinsOf(key: string): string[] {
    const all = this.#namedApps()
    const own = nameAtAGlance(all.find((app) => app.key === key)?.name ?? '')
    const isLike = (other: string) => other.startsWith(own) || own.startsWith(other)
    return all.flatMap((app) => (app.key !== key && isLike(nameAtAGlance(app.name)) ? app.key : []))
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
