import { nameAsSeen, nameAtAGlance, withIdsWhereAlike } from '@quendal/kit/name-as-seen'
import { appOfKey } from '../pointer'

export interface NamedApp {
  readonly key: string
  readonly name: string
  readonly company?: string | null
}

const idOf = (key: string) => appOfKey(key) ?? key
const plainName = ({ name }: NamedApp) => name.trim() || 'App'

/**
 * What apps are called where their names stand alone: in the system, the launchers, the menus and their windows. Where names look
 * the same, none of them stays as it is, or a stranger's app could have the name that people know another one by. Each has its
 * organization behind it, and its id before it where that looks the same too. Anybody can give theirs any name and organization,
 * but not another one's id.
 */
export function entryNames(all: readonly NamedApp[]): (key: string) => string | undefined {
  const alike = Map.groupBy(all, (app) => nameAtAGlance(plainName(app)))
  const labelOf = (app: NamedApp) => {
    const name = plainName(app)
    if (alike.get(nameAtAGlance(name))?.length === 1) return name
    return `${name} (${nameAsSeen(app.company ?? '') ? app.company?.trim() : 'no organization'})`
  }
  const names = withIdsWhereAlike(new Map(all.map((app) => [idOf(app.key), labelOf(app)])))
  return (key) => names.get(idOf(key))
}
