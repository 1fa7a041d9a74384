// Which doors fit on the strip. Lengths are pixels at the usual text size.
import type { PeekSize } from '../card/sizes'
import type { ResolvedDoor } from '../doors/take-doors'

export const DOOR_GAP_PX = 4
export const DOOR_SIZE = { card: 28, sheet: 44 }
export const PRIMARY_MIN_WIDTH = { card: 72, sheet: 128 }
export const PRIMARY_MARGINS_PX = 8

/** Until the strip has been measured. */
export const DOOR_BUDGET_BY_SIZE: Readonly<Record<PeekSize, number>> = { xs: 3, sm: 4, md: 5, lg: 6, xl: 7 }
export const SHEET_DOOR_BUDGET = 4

interface StripRoom {
  readonly available: number
  /** For the primary, the decision and Close. */
  readonly reserved: number
  readonly fixedDoors: number
  readonly doorSize: number
}

/** How many plain doors fit, "More" counted as one. */
export function doorBudget({ available, reserved, fixedDoors, doorSize }: StripRoom): number {
  const slot = doorSize + DOOR_GAP_PX
  return Math.max(0, Math.floor((available - reserved - fixedDoors * slot + DOOR_GAP_PX) / slot))
}

export function splitDoors<Door extends Pick<ResolvedDoor, 'inMenu' | 'menu'>>(doors: readonly Door[], budget: number) {
  const plain = doors.filter(({ inMenu, menu }) => !inMenu && !menu)
  const menuOnly = doors.filter(({ inMenu }) => inMenu)
  const needsMore = menuOnly.length > 0 || plain.length > Math.max(0, budget)
  const count = needsMore ? Math.max(0, budget - 1) : plain.length
  return { drawn: plain.slice(0, count), more: [...plain.slice(count), ...menuOnly] }
}
