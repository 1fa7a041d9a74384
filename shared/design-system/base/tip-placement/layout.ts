import { clamp } from '../window-drag/rects'
import {
  type Box,
  boxAt,
  distanceFrom,
  heightOf,
  isVertical,
  OPPOSITE,
  type Point,
  type Side,
  type Size,
  type Span,
  type Spot,
  widthOf,
} from './boxes'
import type { TargetRuns } from './target-runs'

/** Kept from every edge of the viewport; also the step of slides and scans. */
export const VIEWPORT_MARGIN_PX = 8
export const COVER_MARGIN_PX = 2
/** A tip that follows the pointer may end so far past it; also half the height of the pointer's row. */
export const POINTER_EDGE_PX = 12
export const POINTER_REACH_PX = 160
export const EXTENDED_REACH_PX = 240
export const POINTER_ROW_BAND_PX = 160
export const SLIDE_REACH_PX = 80
/** Spots within so much of the nearest count as equally near. */
export const TIE_PX = 24
export const WIDE_TARGET_PX = 320
const TALL_TARGET_PX = 48
const CURSOR_CLEARANCE_PX = 20

/** The page as the placement sees it: nothing but boxes. */
export interface TipScene {
  readonly trigger: Box
  /** The pressable target around the trigger, when that is another element. */
  readonly control?: Box
  readonly side: Side
  /** Whether the page insists on the side. */
  readonly asked: boolean
  readonly runs: TargetRuns
  readonly pointer?: Point
  readonly size: Size
  readonly gap: number
  readonly viewport: Size
  pressableUnder(box: Box): Box | undefined
  hitUnder(box: Box): Box | undefined
}

export type TipLayout = ReturnType<typeof layOut>

/** Everything that follows from the scene before any spot is tried. */
export function layOut(scene: TipScene) {
  const { trigger, pointer, size, gap, viewport, runs, asked } = scene
  const control = scene.control ?? trigger
  const lastLeft = viewport.width - VIEWPORT_MARGIN_PX - size.width
  const lastTop = viewport.height - VIEWPORT_MARGIN_PX - size.height
  const leftOnScreen = (left: number) => clamp(left, VIEWPORT_MARGIN_PX, lastLeft)
  const topOnScreen = (top: number) => clamp(top, VIEWPORT_MARGIN_PX, lastTop)

  // On a tall or wide trigger the tip belongs to where the pointer is, not to the trigger's middle.
  const inside = pointer && {
    x: clamp(pointer.x, trigger.left, trigger.right),
    y: clamp(pointer.y, trigger.top, trigger.bottom),
  }
  const pointerRow = heightOf(trigger) > TALL_TARGET_PX ? inside?.y : undefined
  const isNarrowColumnItem = !asked && runs.column && !runs.row && widthOf(control) <= WIDE_TARGET_PX
  const spare = widthOf(trigger) - size.width
  const followsAcross =
    widthOf(trigger) > WIDE_TARGET_PX || (!isNarrowColumnItem && spare > 48) || (pointerRow !== undefined && spare > 0)
  const pointerColumn = followsAcross ? inside?.x : undefined
  const followsPointer = pointerRow !== undefined || pointerColumn !== undefined

  const middle = (trigger.left + trigger.right) / 2
  const band: Span =
    pointerRow === undefined
      ? { start: trigger.top, end: trigger.bottom }
      : {
          start: Math.max(trigger.top, pointerRow - POINTER_EDGE_PX),
          end: Math.min(trigger.bottom, pointerRow + POINTER_EDGE_PX),
        }
  const centred = (pointerColumn ?? middle) - size.width / 2
  const centredLeft = leftOnScreen(
    pointerColumn !== undefined && spare >= 0 ? clamp(centred, trigger.left, trigger.right - size.width) : centred,
  )
  const centredTop = topOnScreen((band.start + band.end - size.height) / 2)

  const anchor = sideAnchor(trigger, control)
  const bottomTop = Math.max(band.end + gap, pointer ? pointer.y + CURSOR_CLEARANCE_PX : -Infinity)
  const base: Readonly<Record<Side, Spot>> = {
    top: { side: 'top', left: centredLeft, top: band.start - gap - size.height },
    bottom: { side: 'bottom', left: centredLeft, top: bottomTop },
    left: { side: 'left', left: anchor.left - gap - size.width, top: centredTop },
    right: { side: 'right', left: anchor.right + gap, top: centredTop },
  }
  const fits: Readonly<Record<Side, boolean>> = {
    top: base.top.top >= VIEWPORT_MARGIN_PX,
    bottom: base.bottom.top <= lastTop,
    left: base.left.left >= VIEWPORT_MARGIN_PX,
    right: base.right.left <= lastLeft,
  }
  const sideTipsAllowed = !isVertical(scene.side) || widthOf(control) <= WIDE_TARGET_PX
  const { order, columnMode, askedAndFitting } = orderSides(scene, { base, fits, sideTipsAllowed })

  const reference = inside && { x: followsPointer ? inside.x : middle, y: inside.y }
  const boxOf = (spot: Spot, grownBy = 0) => boxAt(spot.left, spot.top, size, grownBy)
  const pointerDistance = (spot: Spot) => (reference ? distanceFrom(reference, boxOf(spot)) : 0)

  return {
    ...scene,
    ...{ control, anchor, band, base, fits, order, columnMode, askedAndFitting, sideTipsAllowed },
    ...{ pointerRow, pointerColumn, followsPointer, centredLeft, lastLeft, leftOnScreen, topOnScreen },
    boxOf,
    pointerDistance,
    /** Beside a column all tips line up, however near another spot would be. */
    distance: (spot: Spot) => (columnMode ? 0 : pointerDistance(spot)),
    isOnScreen: ({ left, top }: Spot) =>
      left >= VIEWPORT_MARGIN_PX && left <= lastLeft && top >= VIEWPORT_MARGIN_PX && top <= lastTop,
    covered: (spot: Spot, margin: number) => scene.pressableUnder(boxOf(spot, margin)),
    isHit: (spot: Spot) => scene.hitUnder(boxOf(spot, COVER_MARGIN_PX)) !== undefined,
  }
}

/** A side tip stands beside the whole control, unless the trigger is a small thing in a much wider one. */
function sideAnchor(trigger: Box, control: Box): Box {
  const [own, around] = [widthOf(trigger), widthOf(control)]
  const isSmallPart = (around > WIDE_TARGET_PX && own <= WIDE_TARGET_PX) || (around >= 2 * own && own <= 80)
  return heightOf(trigger) <= TALL_TARGET_PX && isSmallPart ? trigger : control
}

function orderSides(
  { side, asked, runs, size, viewport, trigger, control = trigger, pressableUnder }: TipScene,
  { base, fits, sideTipsAllowed }: { base: Record<Side, Spot>; fits: Record<Side, boolean>; sideTipsAllowed: boolean },
) {
  const pair = (first: Side) => [first, OPPOSITE[first]]
  const vertical = isVertical(side)
  if (asked) {
    const askedAndFitting = fits[side] || fits[OPPOSITE[side]]
    const order = askedAndFitting ? pair(side) : [...pair(side), ...pair(vertical ? 'right' : 'top')]
    return { order, columnMode: false, askedAndFitting }
  }

  const fitsAlong = (at: Side, { start, end }: Span) => {
    const box = boxAt(base[at].left, base[at].top, size)
    return (
      fits[at] &&
      !pressableUnder(isVertical(at) ? { ...box, left: start, right: end } : { ...box, top: start, bottom: end })
    )
  }
  const clearOf = (first: Side, run: Span) =>
    fitsAlong(first, run) || !fitsAlong(OPPOSITE[first], run) ? first : OPPOSITE[first]
  const isInRightHalf = viewport.width > 0 && control.left + control.right > viewport.width
  const cross: Side = vertical ? (isInRightHalf ? 'left' : 'right') : 'top'
  const [along, across] = vertical ? [runs.column, runs.row] : [runs.row, runs.column]

  if (along && !across && sideTipsAllowed) {
    return { order: [...pair(clearOf(cross, along)), ...pair(side)], columnMode: true, askedAndFitting: false }
  }
  const first = across && !along ? clearOf(side, across) : side
  return { order: [...pair(first), ...pair(cross)], columnMode: false, askedAndFitting: false }
}
