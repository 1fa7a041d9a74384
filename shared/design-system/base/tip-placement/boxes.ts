/**
 * Plain arithmetic on boxes in viewport pixels; nothing here reads the page. A box stores its four
 * edges, so width and height come from subtraction, and a box whose edges meet or cross counts as
 * empty. The distance helpers build on one another: the per-axis offset is 0 inside the box, and
 * its hypotenuse gives the distance by which spots are ranked.
 */
export type Side = 'top' | 'bottom' | 'left' | 'right'

export interface Point {
  readonly x: number
  readonly y: number
}

export interface Size {
  readonly width: number
  readonly height: number
}

export interface Box {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export interface Span {
  readonly start: number
  readonly end: number
}

/** A tip's top-left corner, in viewport pixels. */
export interface Spot {
  readonly side: Side
  readonly left: number
  readonly top: number
}

/**
 * Its keys also serve as the list of known side words in askedTitleSide.
 */
export const OPPOSITE: Readonly<Record<Side, Side>> = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' }

export const isVertical = (side: Side): boolean => side === 'top' || side === 'bottom'
export const widthOf = (box: Box): number => box.right - box.left
export const heightOf = (box: Box): number => box.bottom - box.top
export const isEmptyBox = (box: Box): boolean => widthOf(box) <= 0 || heightOf(box) <= 0

/**
 * Growth applies to each edge, so an 80 px wide tip grown by 2 spans 84, and a negative value
 * shrinks it.
 */
export const boxAt = (left: number, top: number, { width, height }: Size, grownBy = 0): Box => ({
  left: left - grownBy,
  top: top - grownBy,
  right: left + width + grownBy,
  bottom: top + height + grownBy,
})

/**
 * Strict comparisons: boxes that only share an edge do not overlap, which lets a tip touch its
 * neighbour at margin 0.
 */
export const overlaps = (a: Box, b: Box): boolean =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom

/** How far a coordinate lies outside a stretch; 0 inside. */
export const outsideBy = (value: number, start: number, end: number): number => Math.max(start - value, value - end, 0)

/** How far the point lies outside the box along each axis. */
export const offsetFrom = ({ x, y }: Point, box: Box): Point => ({
  x: outsideBy(x, box.left, box.right),
  y: outsideBy(y, box.top, box.bottom),
})

export function distanceFrom(point: Point, box: Box): number {
  const { x, y } = offsetFrom(point, box)
  return Math.hypot(x, y)
}

/** Of equal ones the first. */
export function leastBy<Item>(items: readonly Item[], measure: (item: Item) => number): Item | undefined {
  return items.reduce<Item | undefined>(
    (least, item) => (least && measure(least) <= measure(item) ? least : item),
    undefined,
  )
}
