/*
 * Turns a layout into lists of spots worth trying, without asking whether they cover anything;
 * that is left to the caller. The first list follows the side order of the layout, and its own
 * order matters, because later choices settle near-ties in favour of the earlier spot. The second
 * list scans the inside of a tall trigger and is built only once the distance of the nearest free
 * spot is known.
 */
import { isVertical, type Side, type Spot, widthOf } from './boxes'
import {
  POINTER_EDGE_PX,
  POINTER_REACH_PX,
  POINTER_ROW_BAND_PX,
  type TipLayout,
  VIEWPORT_MARGIN_PX,
  WIDE_TARGET_PX,
} from './layout'

/** The spots to try first, best first. */
export const candidateSpots = (layout: TipLayout): Spot[] =>
  layout.order
    .flatMap((side) => (isVertical(side) ? spotsAboveOrBelow(layout, side) : spotsBeside(layout, side)))
    .filter(layout.isOnScreen)

/** The lefts that end the tip just past the pointer, on either side. */
const leftsAtPointer = (x: number, width: number) => [x + POINTER_EDGE_PX - width, x - POINTER_EDGE_PX]

function spotsAboveOrBelow(layout: TipLayout, side: Side): Spot[] {
  const { pointer, pointerRow, pointerColumn, trigger, size, gap, band, base } = layout
  // The centred left goes first and so is preferred. For a pointer at x 200 and a tip 80 wide, the
  // other two are 132 and 188.
  const lefts = [layout.centredLeft, ...(pointerColumn === undefined ? [] : leftsAtPointer(pointerColumn, size.width))]
  const tops = [base[side].top]
  if (pointer && pointerRow !== undefined) {
    // On a tall trigger the base spot hugs the pointer's row, so the trigger's real edge is
    // offered too, if it is within reach of the pointer.
    const edge = side === 'top' ? trigger.top - gap : trigger.bottom + gap
    if (Math.abs(edge - pointer.y) <= POINTER_ROW_BAND_PX) tops.push(side === 'top' ? edge - size.height : edge)
  } else if (pointer && side === 'bottom') {
    // The base spot keeps 20 px below the pointer, this one only 8. With a trigger ending at 34, a
    // gap of 6 and the pointer at y 30, the base top is 50 and this one 40.
    const closer = Math.max(band.end + gap, pointer.y + 8)
    if (closer < base.bottom.top) tops.push(closer)
  }
  return tops.flatMap((top) => lefts.map((left) => ({ side, left, top })))
}

function spotsBeside({ asked, pointer, followsPointer, anchor, base }: TipLayout, side: Side): Spot[] {
  const edge = side === 'left' ? anchor.left : anchor.right
  // Without a pointer every side spot counts as near. Otherwise the anchor must be narrow with a
  // tip that does not follow the pointer, or its edge must be within reach.
  const isNear =
    !pointer || (!followsPointer && widthOf(anchor) <= WIDE_TARGET_PX) || Math.abs(edge - pointer.x) <= POINTER_REACH_PX
  return asked || isNear ? [base[side]] : []
}

/** Spots inside a tall trigger around the pointer, for when the nearest free one is so far away. */
export function spotsAlongPointerRow(layout: TipLayout, nearestFree: number): Spot[] {
  const { pointer, trigger, size } = layout
  if (!pointer || layout.pointerRow === undefined || layout.columnMode || nearestFree <= 40) return []
  // A tip wider than the trigger can never stay inside it, so then every left passes.
  const staysInside = ({ left }: Spot) =>
    size.width > widthOf(trigger) || (left >= trigger.left && left + size.width <= trigger.right)
  const lefts = [layout.centredLeft, ...leftsAtPointer(pointer.x, size.width), pointer.x - size.width / 2]

  const spots: Spot[] = []
  // Keeps the tip's bottom within the trigger. If the trigger is shorter than the tip, this lies
  // above the first top and the loop never runs.
  const lastTop = Math.min(pointer.y + POINTER_ROW_BAND_PX, trigger.bottom - size.height)
  for (let top = Math.max(pointer.y - POINTER_ROW_BAND_PX, trigger.top); top <= lastTop; top += VIEWPORT_MARGIN_PX) {
    if (crossesPointer(layout, top)) {
      const beside: Spot[] = [
        { side: 'right', left: pointer.x + 16, top },
        { side: 'left', left: pointer.x - 8 - size.width, top },
      ]
      // At this height the tip would lie on the pointer's line, so it may only stand to the right
      // or left of it.
      spots.push(...beside.filter(staysInside))
    } else if (nearestFree > 60) {
      // Here the side only records whether the tip's top is above the pointer; the position comes
      // from the scan.
      const side: Side = top < pointer.y ? 'top' : 'bottom'
      spots.push(...lefts.map((left) => ({ side, left: layout.leftOnScreen(left), top })))
    }
  }
  return spots.filter(layout.isOnScreen)
}

/** Whether a tip with this top would lie on the line of the pointer and its arrow. */
export const crossesPointer = ({ pointer, size }: TipLayout, top: number): boolean =>
  pointer !== undefined && top + size.height > pointer.y - 2 && top < pointer.y + 8
