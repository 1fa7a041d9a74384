import type { FrameMenu, FrameMenuItem, FrameResolution } from './frames'
import type { SectionResolution } from './section-resolution'
import { LAYER_ROOTS, layerOfPath, type Placement, placementPath, type Section, sectionAt } from './sections'
import { itemKindWord } from './words'

/** The ids from the item up to the top of the menu, the item's own first. A menu that runs in a circle ends there. */
export function menuTrail(items: readonly FrameMenuItem[], currentId: string | null): ReadonlySet<string> {
  const byId = new Map(items.map((item) => [item.id, item]))
  return trailIn(byId, currentId)
}

function trailIn(byId: ReadonlyMap<string, FrameMenuItem>, start: string | null): Set<string> {
  const trail = new Set<string>()
  for (let item = byId.get(start ?? ''); item && !trail.has(item.id); item = byId.get(item.parent_id ?? '')) {
    trail.add(item.id)
  }
  return trail
}

export const menuChildren = (items: readonly FrameMenuItem[], id: string): FrameMenuItem[] =>
  items.filter((item) => item.parent_id === id)

/**
 * The menu without what lies in sections that this viewer cannot open. An item whose parent is missing, or that is its
 * own ancestor, moves to the top: below that parent nobody would ever see it.
 */
export function menuOverSections(menu: FrameMenu, sections: readonly Section[]): FrameMenu {
  const closed = sections.filter((section) => !section.can_open && section.path !== '/').map(({ path }) => path)
  const isOpen = ({ path }: FrameMenuItem) => !closed.some((root) => path === root || path.startsWith(`${root}/`))
  const seen = new Set<string>()
  const open = menu.items.filter((item) => isOpen(item) && !seen.has(item.id) && seen.add(item.id))
  const byId = new Map(open.map((item) => [item.id, item]))
  const hasParent = ({ id, parent_id }: FrameMenuItem) =>
    parent_id !== null && byId.has(parent_id) && !trailIn(byId, parent_id).has(id)
  return {
    ...menu,
    items: open.map((item) =>
      item.parent_id === null || hasParent(item) ? item : { ...item, parent_id: null, depth: 0 },
    ),
  }
}

interface MenuGroup {
  readonly key: string
  readonly label: string
  /** The items at the top of the menu; theirs are found by `menuChildren`. */
  readonly items: readonly FrameMenuItem[]
}

/** The top of the menu by what its items are: pages, forms, tools. Groups stand as their first items do. */
export function menuGroups(items: readonly FrameMenuItem[]): MenuGroup[] {
  const tops = items.filter((item) => item.parent_id === null)
  return [...Map.groupBy(tops, ({ kind }) => itemKindWord(kind))].map(([word, group]) => ({
    key: word.toLowerCase(),
    label: `${word}s`,
    items: group,
  }))
}

export interface SiteCrumb {
  readonly label: string
  readonly path: string
}

/** Where a page stands: its item in the menu, and the pages above it. */
export interface MenuPlace {
  readonly currentId: string | null
  /** From the top of the layer down to the page itself. */
  readonly crumbs: readonly SiteCrumb[]
}

interface PlaceInputs {
  readonly menu: FrameMenu | null
  readonly sections: readonly Section[]
  readonly resolution: SectionResolution | null
  readonly placement: Placement | null
  readonly frame: FrameResolution | null
  readonly path: string
}

export function placeInMenu({ menu, sections, resolution, placement, frame, path }: PlaceInputs): MenuPlace {
  const items = menu?.items ?? []
  const current =
    items.find(({ id }) => id === frame?.page?.id) ??
    items.find((item) => item.path === path) ??
    items.find(({ placement_id }) => placement_id !== null && placement_id === placement?.id)

  const section = resolution?.section
  if (!section) return { currentId: current?.id ?? null, crumbs: [] }
  const root = sectionAt(sections, LAYER_ROOTS[layerOfPath(section.path, section.layer)])
  const steps: SiteCrumb[] = [...(root ? [root] : []), section].map(({ label, path }) => ({ label, path }))
  // The item in front of a section is the section's own page, not one below it.
  if (placement && placement.id !== resolution.first_page?.placementId) {
    steps.push({ label: placement.title, path: resolution.rest ? placementPath(section, placement) : path })
  }
  const inFrame = [...(frame?.crumbs ?? []), ...(frame?.page ? [frame.page] : [])]
  steps.push(...inFrame.map(({ title, path }) => ({ label: title, path })))
  const byPath = new Map(steps.map((step) => [step.path, step]))
  return { currentId: current?.id ?? null, crumbs: [...byPath.values()] }
}
