import { settings } from '@quendal/settings'
import { type FrameMenu, isUsableMenu } from './frames'
import { placementPath, type Section } from './sections'
import { itemKindWord } from './words'

/** Forms, files, links and tools have no page that could be drawn here. */
const isDrawnHere = (kind: string): boolean => ['Page', 'Portal'].includes(itemKindWord(kind))

/** A page of a company on its own web site. */
export function companySiteAddress(slug: string, path: string): string {
  const address = new URL(path, settings.web)
  address.hostname = `${slug}.${settings.apexDomain}`
  return address.href
}

/** The paths of the placed items that only the company's web site can show. */
export function pathsOnWebsite(sections: readonly Section[], menu: FrameMenu | null): ReadonlySet<string> {
  const placed = sections.flatMap((section) =>
    section.placements.map((placement) => ({
      kind: placement.item_kind,
      path: placementPath(section, placement),
    })),
  )
  const inMenu = isUsableMenu(menu) ? menu.items : []
  const elsewhere = [...placed, ...inMenu].filter(({ kind }) => !isDrawnHere(kind)).map(({ path }) => path)
  // Whatever stands in front of a section is drawn as the section's own page.
  return new Set(elsewhere.filter((path) => !sections.some((section) => section.path === path)))
}
