import { nameAtAGlance } from '@quendal/kit/name-as-seen'

export interface NamedApp {
  readonly key: string
  readonly name: string
  readonly company?: string | null
}

const plainName = ({ name }: NamedApp) => name.trim() || 'App'

/**
 * What apps are called where they are listed by name alone: in the system, the launchers and the menus. Those of one name are
 * told apart by their company, then by a number. Anybody can call an app like another one with its company.
 */
export function entryNames(all: readonly NamedApp[]): (app: NamedApp) => string {
  const alike = Map.groupBy(all, (app) => nameAtAGlance(plainName(app)))
  function labelOf(app: NamedApp): string {
    const name = plainName(app)
    const company = app.company?.trim()
    const hasTwin = alike.get(nameAtAGlance(name))?.some(({ key }) => key !== app.key)
    return hasTwin && company ? `${name} (${company})` : name
  }
  const labelled = Map.groupBy(all, (app) => nameAtAGlance(labelOf(app)))
  return (app) => {
    const label = labelOf(app)
    const before = labelled.get(nameAtAGlance(label))?.filter(({ key }) => key < app.key).length
    return before ? `${label} ${before + 1}` : label
  }
}
