import type { SectionResolution } from './section-resolution'
import { type Placement, type Section, sectionAt } from './sections'

interface PlanInputs {
  readonly resolution: SectionResolution | null
  readonly sections: readonly Section[]
  /** What the path names below the section. */
  readonly rest: string
  /** Read the home section where the path leads to none. */
  readonly homeSlot?: boolean
  readonly asked: string
  readonly sectionPath: string
}

/** Which stored page to ask for. */
export interface SectionReadPlan {
  readonly sectionId: string | null
  /** The item in front of the section. */
  readonly frontId: string | null
  readonly placement: Placement | null
  readonly read: {
    readonly sectionId: string | null
    readonly item: { readonly kind: string; readonly id: string } | null
  }
}

export function planSectionRead({
  resolution,
  sections,
  rest,
  homeSlot,
  asked,
  sectionPath,
}: PlanInputs): SectionReadPlan {
  const found = resolution?.status === 'ok' && !rest ? resolution : null
  const homeId = homeSlot ? sectionAt(sections, '/')?.id : undefined
  const sectionId = (found ? found.section?.id : homeId) ?? null
  const frontId = found?.first_page?.kind === 'front' ? found.first_page.placementId : null
  const placements = (sectionAt(sections, sectionPath) ?? found?.section)?.placements ?? []
  const placement = found && (found.placement ?? placements.find(({ id }) => id === frontId) ?? null)
  // The path of an item below the section asks for that item alone.
  const isItemAlone = placement !== null && placement.id !== frontId && asked !== sectionPath
  return {
    sectionId,
    frontId,
    placement,
    read: {
      sectionId: isItemAlone ? null : sectionId,
      item: placement?.item_id ? { kind: placement.item_kind, id: placement.item_id } : null,
    },
  }
}

/** The page to ask of a placed item that has pages of its own; null when the path ends at the item. */
export function frameToResolve(resolution: SectionResolution | null): { placementId: string; rest: string } | null {
  if (resolution?.status !== 'ok' || !resolution.rest) return null
  const placementId = resolution.placement?.id ?? resolution.first_page?.placementId
  return placementId ? { placementId, rest: resolution.rest } : null
}
