export interface NamedApp {
  readonly key: string
  readonly name: string
  readonly company?: string | null
}

/** The other apps of its name. */
export function twinsAmong(app: NamedApp, all: readonly NamedApp[]): NamedApp[] {
  return all.filter((other) => other.key !== app.key && readsAlike(plainName(other), plainName(app)))
}

/** The name of an app's entry and launcher. Apps of one name are told apart by their company, then by a number. */
export function entryName(app: NamedApp, all: readonly NamedApp[]): string {
  const name = plainName(app)
  const twins = twinsAmong(app, all)
  if (twins.length === 0) return name
  const labelOf = ({ company }: NamedApp) => (company?.trim() ? `${name} (${company.trim()})` : name)
  const label = labelOf(app)
  const before = twins.filter((twin) => twin.key < app.key && readsAlike(labelOf(twin), label)).length
  return before === 0 ? label : `${label} ${before + 1}`
}

function plainName({ name }: NamedApp): string {
  return name.trim() || 'App'
}

function readsAlike(one: string, other: string): boolean {
  return one.toLocaleLowerCase() === other.toLocaleLowerCase()
}
