import type { SiteRecord } from '../site-data/site-record/site-record'
import type { SectionResolution } from '../site-model/section-resolution'
import { placementPath } from '../site-model/sections'

/** What the section's own page lists: all that the person can open in it, but for the item that is the page itself. */
export function placedItems(resolution: SectionResolution | null): SiteRecord['placed'] {
  const section = resolution?.section
  if (!section) return undefined
  return section.placements
    .filter(({ id, can_open }) => can_open && id !== resolution.first_page?.placementId)
    .map((placement) => ({
      title: placement.title,
      path: placementPath(section, placement),
      kind: placement.item_kind,
      summary: null,
      updatedAt: null,
    }))
}
