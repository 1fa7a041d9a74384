import { HOME_STARTERS } from './page-keys'
import type { SectionResolution } from './section-resolution'
import { bySortOrder, LAYER_ROOTS, LAYERS, type Layer, layerOfPath, type Section, sectionAt } from './sections'
import { ACCOUNT_PATH } from './site-path'
import { normalizeLabel } from './texts'

export interface SiteNavLink {
  readonly label: string
  readonly path: string
  readonly current: boolean
}

export interface SiteNavigation {
  readonly layers: readonly SiteNavLink[]
  /** Those of the current layer. */
  readonly sections: readonly SiteNavLink[]
  /** The current layer. */
  readonly group: Layer
}

const SIGN_IN_SECTION = '/sign-in'

const isLayerRoot = (path: string) => Object.values(LAYER_ROOTS).includes(path)

/** Of the home layer only `liveHomePaths` are offered, when they are given; `withheld` paths never are. */
export function siteNavigation(
  sections: readonly Section[],
  namedPath: string | null,
  liveHomePaths?: ReadonlySet<string>,
  withheld?: ReadonlySet<string>,
): SiteNavigation {
  const group = layerOfPath(namedPath ?? '/', sectionAt(sections, namedPath)?.layer)

  const layers = LAYERS.flatMap((layer) => {
    const section = sectionAt(sections, LAYER_ROOTS[layer])
    if (!section?.listed || !section.can_open) return []
    const current = layer === 'home' ? namedPath === '/' : layer === group
    return [{ label: section.label, path: section.path, current }]
  })

  const isOffered = ({ path, layer, listed }: Section) =>
    listed &&
    !isLayerRoot(path) &&
    path !== SIGN_IN_SECTION &&
    layerOfPath(path, layer) === group &&
    !(group === 'home' && liveHomePaths && !liveHomePaths.has(path)) &&
    !withheld?.has(path)

  return {
    layers,
    sections: sections
      .filter(isOffered)
      .sort(bySortOrder)
      .map(({ label, path }) => ({ label, path, current: path === namedPath })),
    group,
  }
}

interface PathLink {
  readonly label: string
  readonly path: string
}

interface MergedLink extends PathLink {
  /** Other paths that were offered under the same label. */
  readonly alsoPaths: readonly string[]
}

/** The links of a site's footer: one for each label. A page wins over a layer of the same name. */
export function mergeNavLinks(layerLinks: readonly PathLink[], pageLinks: readonly PathLink[]): MergedLink[] {
  const inOrder = [
    ...layerLinks.filter(({ path }) => path === '/'),
    ...pageLinks,
    ...layerLinks.filter(({ path }) => path !== '/' && path !== ACCOUNT_PATH),
  ]
  const isPage = (link: PathLink) => pageLinks.some(({ path }) => path === link.path)
  const seen = new Set<string>()
  const merged = new Map<string, MergedLink>()
  for (const { label, path } of inOrder) {
    if (seen.has(path)) continue
    seen.add(path)
    const key = label.trim().toLowerCase()
    const entry = merged.get(key)
    if (!entry) merged.set(key, { label, path, alsoPaths: [] })
    else if (isPage({ label, path }) && !isPage(entry)) {
      merged.set(key, { label, path, alsoPaths: [...entry.alsoPaths, entry.path] })
    } else merged.set(key, { ...entry, alsoPaths: [...entry.alsoPaths, path] })
  }
  return [...merged.values()]
}

/** The links of a site's header: its home and its pages. The other layers are among the `doors` of the site data. */
export function headerLinks(layers: readonly SiteNavLink[], pages: readonly SiteNavLink[]): SiteNavLink[] {
  const paths = new Set<string>()
  const labels = new Set<string>()
  return [...layers.filter(({ path }) => path === '/'), ...pages].filter(({ label, path }) => {
    const key = normalizeLabel(label)
    if (paths.has(path) || labels.has(key)) return false
    paths.add(path)
    labels.add(key)
    return true
  })
}

/** Whether the company has opened more to this viewer than to everybody: its portal, workspace or studio. */
export const isRelatedToCompany = (sections: readonly Section[]): boolean =>
  sections.some(
    ({ path, layer, audience, can_open }) =>
      can_open && audience !== 'public' && ['portal', 'workspace', 'studio'].includes(layerOfPath(path, layer)),
  )

export interface ResolvedSection {
  readonly section: Section
  readonly answer: SectionResolution
}

/** The sections of the home layer whose pages are asked for, to offer only those that have something to show. */
export const publicHomeSections = (sections: readonly Section[]): Section[] =>
  sections.filter(
    ({ path, layer, listed, can_open }) =>
      listed && can_open && !isLayerRoot(path) && path !== SIGN_IN_SECTION && layerOfPath(path, layer) === 'home',
  )

const hasPage = ({ first_page }: SectionResolution) => first_page?.kind === 'front' || first_page?.kind === 'list'

/** A starter that only lists its items is worth a link once it has one. */
export const isLiveHomeSection = ({ section, answer }: ResolvedSection): boolean =>
  answer.status === 'ok' &&
  hasPage(answer) &&
  (answer.first_page?.kind === 'front' || !HOME_STARTERS.includes(section.path) || section.placements.length > 0)

/** The paths of starters that the company has put nothing into. One that is closed to the viewer is not empty. */
export const emptyStarters = (starters: readonly ResolvedSection[]): ReadonlySet<string> =>
  new Set(
    starters.filter(({ answer }) => answer.status === 'ok' && !hasPage(answer)).map(({ section }) => section.path),
  )

/** What a section is for, in a line under its label; null when that would only repeat the label. */
export function sectionLine(purpose: string | null | undefined, label: string): string | null {
  const line = purpose?.trim()
  return line && normalizeLabel(line) !== normalizeLabel(label) ? line : null
}
