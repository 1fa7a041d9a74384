import type { ListedApp } from '@quendal/bridges/contract'

/** The apps that every organization has without anyone making them, with their labels. They head their company. */
export const AUTOMATIC_KINDS: ReadonlyMap<string | null, string> = new Map([
  ['workspace', 'Workspace'],
  ['portal', 'Portal'],
])

type FixedSection = 'mine' | 'shared' | 'suggested'

const FIXED_SECTIONS: ReadonlyMap<string, FixedSection> = new Map([
  ['yours', 'mine'],
  ['mine', 'mine'],
  ['shared', 'shared'],
  ['suggested', 'suggested'],
])

type HomeGroups<App> = Readonly<Record<FixedSection, readonly App[]>> & {
  readonly companies: readonly { readonly company: string; readonly apps: readonly App[] }[]
}

interface HomeSection<App> {
  readonly title: string
  /** Only in a company's section. */
  readonly company?: string
  readonly logo?: string | null
  readonly abbreviation?: string
  readonly color?: string
  readonly apps: readonly App[]
}

const inPlainForm = (words: string) => words.trim().replace(/\s+/g, ' ').toLowerCase()

function fixedSectionOf({ suggestion, section }: ListedApp): FixedSection | undefined {
  return suggestion ? 'suggested' : FIXED_SECTIONS.get(inPlainForm(section ?? ''))
}

function rankInCompany(app: ListedApp): number {
  const automatic = [...AUTOMATIC_KINDS.keys()].indexOf(app.kind)
  if (automatic >= 0) return automatic
  return AUTOMATIC_KINDS.size + (fixedSectionOf(app) === 'suggested' ? 1 : 0)
}

function groupHomeApps<App extends ListedApp>(apps: readonly App[], lastCompany: string | null): HomeGroups<App> {
  const placed = Object.groupBy(
    apps,
    (app) => (app.companyMember !== true && !AUTOMATIC_KINDS.has(app.kind) && fixedSectionOf(app)) || 'company',
  )
  const isLast = (company: string) => Number(company === lastCompany)
  const companies = [...Map.groupBy(placed.company ?? [], (app) => app.company)]
    .sort(([a], [b]) => isLast(b) - isLast(a) || a.localeCompare(b))
    .map(([company, own]) => ({ company, apps: own.sort((a, b) => rankInCompany(a) - rankInCompany(b)) }))
  return { mine: placed.mine ?? [], shared: placed.shared ?? [], suggested: placed.suggested ?? [], companies }
}

export function homeSections<App extends ListedApp>(
  apps: readonly App[],
  lastCompany: string | null,
): HomeSection<App>[] {
  const { mine, shared, companies, suggested } = groupHomeApps(apps, lastCompany)
  return [
    { title: 'My Apps', apps: mine },
    { title: 'Shared with Me', apps: shared },
    ...companies.map((group) => ({
      ...group,
      // A section without a heading would read as part of the one above it.
      title: group.company || 'Apps',
      logo: group.apps.find((app) => app.companyLogo)?.companyLogo,
      abbreviation: group.apps.find((app) => app.companyAbbreviation)?.companyAbbreviation,
      color: group.apps.find((app) => app.companyColor)?.companyColor,
    })),
    { title: 'Suggested', apps: suggested },
  ].filter((section) => section.apps.length > 0)
}

/** Under its company's heading, "Northwind Workspace" is just "Workspace". */
export function tileTitle({ name, company, kind }: Pick<ListedApp, 'name' | 'company' | 'kind'>): string {
  const label = AUTOMATIC_KINDS.get(kind)
  return label && [label, `${company} ${label}`].map(inPlainForm).includes(inPlainForm(name)) ? label : name
}
