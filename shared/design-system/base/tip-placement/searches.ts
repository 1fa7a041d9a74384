// Ways to move a blocked spot until it is free. `margin` is the room that a free spot keeps from every target.
import { type Box, isVertical, leastBy, outsideBy, type Spot, widthOf } from './boxes'
import { crossesPointer } from './candidates'
import {
  COVER_MARGIN_PX,
  POINTER_EDGE_PX,
  POINTER_REACH_PX,
  SLIDE_REACH_PX,
  VIEWPORT_MARGIN_PX as STEP_PX,
  TIE_PX,
  type TipLayout,
} from './layout'

const MOST_JUMPS = 3

const leftPast = ({ gap, size }: TipLayout, target: Box, direction: number) =>
  direction > 0 ? target.right + gap : target.left - gap - size.width

const topPast = ({ gap, size }: TipLayout, target: Box, direction: number) =>
  direction > 0 ? target.bottom + gap : target.top - gap - size.height

const outwardOf = ({ side }: Spot) => (side === 'bottom' || side === 'right' ? 1 : -1)

const staysOverTrigger = ({ trigger, size }: TipLayout, { left }: Spot) =>
  Math.min(left + size.width, trigger.right) - Math.max(left, trigger.left) >= STEP_PX

const staysInTriggerRows = ({ trigger, size }: TipLayout, { top }: Spot) =>
  top >= trigger.top && top + size.height <= trigger.bottom

/** How far above or below the pointer, or the control, a top or bottom tip has got. */
function travelled({ pointer, control, size }: TipLayout, { side, top }: Spot): number {
  return side === 'top' ? (pointer?.y ?? control.top) - top - size.height : top - (pointer?.y ?? control.bottom)
}

function staysInReach(layout: TipLayout, spot: Spot, reach: number): boolean {
  const { pointer, followsPointer, pointerColumn, anchor, trigger, size } = layout
  const right = spot.left + size.width
  if (!isVertical(spot.side)) {
    const from = pointer && followsPointer ? pointer.x : spot.side === 'left' ? anchor.left : anchor.right
    const limit = !followsPointer && widthOf(anchor) <= POINTER_REACH_PX ? reach : POINTER_REACH_PX
    return (spot.side === 'left' ? from - right : spot.left - from) <= limit
  }
  if (!pointer || pointerColumn === undefined) return staysOverTrigger(layout, spot)
  const isInTrigger = spot.left >= trigger.left && right <= trigger.right
  return outsideBy(pointer.x, spot.left, right) <= (isInTrigger ? POINTER_REACH_PX : POINTER_EDGE_PX)
}

/** Moves a top or bottom tip left and right, a side tip further out. */
export function slideAcross(layout: TipLayout, spot: Spot, margin: number, reach = POINTER_REACH_PX): Spot | undefined {
  const { pointer, followsPointer, anchor, size, lastLeft } = layout
  const vertical = isVertical(spot.side)
  const extended = reach > POINTER_REACH_PX
  if (!vertical && !extended && pointer && !followsPointer && widthOf(anchor) > POINTER_REACH_PX) return undefined

  function slide(direction: number): Spot[] {
    let { left } = spot
    for (let jumps = 0, steps = 0; jumps <= (extended ? MOST_JUMPS : 5) && steps <= 12; ) {
      const target = layout.covered({ ...spot, left }, margin)
      if (!target) return [{ ...spot, left }]
      const past = leftPast(layout, target, direction)
      if ((past - left) * direction > 1) [left, jumps] = [past, jumps + 1]
      else [left, steps] = [left + STEP_PX * direction, steps + 1]
      if (left < STEP_PX && STEP_PX + size.width + COVER_MARGIN_PX <= target.left) left = STEP_PX
      if (left > lastLeft && lastLeft - COVER_MARGIN_PX >= target.right) left = lastLeft
      if (!layout.isOnScreen({ ...spot, left }) || !staysInReach(layout, { ...spot, left }, reach)) break
    }
    return []
  }
  return leastBy((vertical ? [-1, 1] : [outwardOf(spot)]).flatMap(slide), ({ left }) => Math.abs(left - spot.left))
}

/** Moves a top tip further up, a bottom tip further down. */
export function slideOutward(layout: TipLayout, start: Spot, margin: number): Spot | undefined {
  if (!isVertical(start.side)) return undefined
  const inPointerRow = layout.pointerRow !== undefined
  const reach = inPointerRow ? POINTER_REACH_PX : SLIDE_REACH_PX
  const direction = outwardOf(start)
  let spot = start
  for (let pass = 0, jumps = 0; pass <= MOST_JUMPS + reach / STEP_PX && jumps <= MOST_JUMPS; pass++) {
    const target = layout.covered(spot, margin)
    if (!target) return pass === 0 ? undefined : spot
    const past = topPast(layout, target, direction)
    const jump = (past - spot.top) * direction > 1
    if (jump) jumps += 1
    spot = { ...spot, top: jump ? past : spot.top + STEP_PX * direction }
    if (inPointerRow && !staysInTriggerRows(layout, spot)) break
    if (!layout.isOnScreen(spot) || travelled(layout, spot) > reach) break
  }
  return undefined
}

/** Moves a side tip up and down, keeping some of it beside its anchor. */
export function slideAlongAnchor(layout: TipLayout, spot: Spot, margin: number): Spot | undefined {
  if (isVertical(spot.side)) return undefined
  const { anchor, band, pointerRow, size } = layout
  const { start, end } = pointerRow === undefined ? { start: anchor.top, end: anchor.bottom } : band
  const [highest, lowest] = [start + STEP_PX - size.height, end - STEP_PX]
  for (let by = 4; spot.top - by >= highest || spot.top + by <= lowest; by += 4) {
    const found = [spot.top - by, spot.top + by]
      .filter((top) => top >= highest && top <= lowest)
      .map((top) => ({ ...spot, top }))
      .find((moved) => layout.isOnScreen(moved) && !layout.covered(moved, margin))
    if (found) return found
  }
  return undefined
}

/** Tries a side tip just below and just above its anchor. */
export function nudgeSideTipVertically(layout: TipLayout, spot: Spot, margin: number): Spot | undefined {
  const { anchor, pointer, size } = layout
  if (isVertical(spot.side) || !pointer) return undefined
  return [0, 1, 2, 3, 4, 5, 6, -1, -2, -3, -4, -5, -6]
    .flatMap((away) => [anchor.bottom + away, anchor.top - size.height - away])
    .map((top) => ({ ...spot, top }))
    .find((moved) => {
      const { left, top, right, bottom } = layout.boxOf(moved)
      const distance = Math.hypot(outsideBy(pointer.x, left, right), outsideBy(pointer.y, top, bottom))
      return distance <= POINTER_REACH_PX && layout.isOnScreen(moved) && !layout.covered(moved, margin)
    })
}

/** Inside a tall trigger: moves a top or bottom tip towards the pointer, up against what it covers. */
export function stepTipPastTargets(layout: TipLayout, start: Spot): Spot | undefined {
  if (!isVertical(start.side) || layout.pointerRow === undefined) return undefined
  let spot = start
  for (let step = 0; step <= MOST_JUMPS; step++) {
    const target = layout.covered(spot, 0)
    if (!target) return step === 0 ? undefined : spot
    spot = { ...spot, top: spot.side === 'top' ? target.bottom : target.top - layout.size.height }
    const passedPointer = spot.side === 'top' ? spot.top >= layout.pointerRow : spot.top < layout.pointerRow
    if (passedPointer || crossesPointer(layout, spot.top) || !staysInTriggerRows(layout, spot)) break
  }
  return undefined
}

/** Goes round the targets in the way of the top and bottom tips, three deep. */
export function searchAroundBlockers(layout: TipLayout, candidates: readonly Spot[], margin: number): Spot | undefined {
  const { pointerColumn, distance, size } = layout
  if (layout.askedAndFitting || layout.pointerRow !== undefined || layout.columnMode) return undefined
  const slid = leastBy(
    candidates.flatMap((spot) => slideOutward(layout, spot, margin) ?? []),
    distance,
  )

  const finds: Spot[] = []
  const depthAt = new Map<string, number>()
  function visit(spot: Spot, depth: number): void {
    const place = `${spot.side} ${spot.left} ${spot.top}`
    if ((depthAt.get(place) ?? -1) >= depth) return
    depthAt.set(place, depth)
    if (!layout.isOnScreen(spot) || !staysOverTrigger(layout, spot) || travelled(layout, spot) > SLIDE_REACH_PX) return
    if (pointerColumn !== undefined && outsideBy(pointerColumn, spot.left, spot.left + size.width) > SLIDE_REACH_PX)
      return
    const target = layout.covered(spot, margin)
    if (!target) finds.push(spot)
    if (!target || depth === 0) return
    visit({ ...spot, left: leftPast(layout, target, -1) }, depth - 1)
    visit({ ...spot, left: leftPast(layout, target, 1) }, depth - 1)
    visit({ ...spot, top: topPast(layout, target, outwardOf(spot)) }, depth - 1)
  }
  for (const spot of candidates) if (isVertical(spot.side)) visit(spot, MOST_JUMPS)

  const found = leastBy(finds, distance)
  return found && (!slid || distance(found) < distance(slid) - TIE_PX) ? found : slid
}
