import { nameAtAGlance } from '@quendal/kit/name-as-seen'

export interface NamedApp {
  readonly key: string
  readonly name: string
  readonly company?: string | null
}

const plainName = ({ name }: NamedApp) => name.trim() || 'App'

/**
 * What apps are called where they are listed by name alone: in the system, the launchers and the menus. Those of one name are
 * told apart by their company, then by a number.
 */
export function entryNames(all: readonly NamedApp[]): (app: NamedApp) => string {
  const alike = Map.groupBy(all, (app) => nameAtAGlance(plainName(app)))
  return (app) => {
    const name = plainName(app)
    const twins = (alike.get(nameAtAGlance(name)) ?? []).filter(({ key }) => key !== app.key)
    if (twins.length === 0) return name
    const labelOf = ({ company }: NamedApp) => (company?.trim() ? `${name} (${company.trim()})` : name)
    const label = labelOf(app)
    const isSame = (twin: NamedApp) => nameAtAGlance(labelOf(twin)) === nameAtAGlance(label)
    const before = twins.filter((twin) => twin.key < app.key && isSame(twin)).length
    return before === 0 ? label : `${label} ${before + 1}`
  }
}
