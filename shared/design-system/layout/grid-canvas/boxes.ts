// Tiles on a grid. Nothing here changes what it is given; lists come back in the order in which they came.
// Every step is worked out from the tiles, never row by row: a stored row may be any number.

/** In whole cells; the first column and the first row are 0. */
export interface GridPlacement {
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
}

export interface GridBox extends GridPlacement {
  readonly id: string
  readonly minW?: number
  readonly minH?: number
  readonly maxW?: number
  readonly maxH?: number
}

const held = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)
const whole = (value: number, otherwise: number) => (Number.isFinite(value) ? Math.round(value) : otherwise)

export const placementOf = ({ x, y, w, h }: GridPlacement): GridPlacement => ({ x, y, w, h })

export function samePlacement(a: GridPlacement | undefined, b: GridPlacement | undefined): boolean {
  return a === b || (!!a && !!b && a.x === b.x && a.y === b.y && a.w === b.w && a.h === b.h)
}

const overlapX = (a: GridPlacement, b: GridPlacement) => a.x < b.x + b.w && b.x < a.x + a.w
const overlapY = (a: GridPlacement, b: GridPlacement) => a.y < b.y + b.h && b.y < a.y + a.h

/** Whether they overlap. Boxes that only touch do not. */
export const boxesCollide = (a: GridPlacement, b: GridPlacement): boolean => overlapX(a, b) && overlapY(a, b)

/** Row by row. In the same row the pinned box comes first. */
export function inReadingOrder<Box extends GridBox>(boxes: readonly Box[], pinnedId?: string): Box[] {
  const rank = ({ id }: Box) => (pinnedId !== undefined && id === pinnedId ? 0 : 1)
  return boxes.toSorted((a, b) => a.y - b.y || rank(a) - rank(b) || a.x - b.x)
}

/** Makes a box legal for a grid of that many columns. */
export function clampBox<Box extends GridPlacement & Partial<GridBox>>(box: Box, cols: number): Box {
  const widest = Math.max(1, Math.min(cols, box.maxW ?? cols))
  const narrowest = Math.max(1, Math.min(widest, box.minW ?? 1))
  const highest = Math.max(1, box.maxH ?? Number.POSITIVE_INFINITY)
  const lowest = Math.max(1, Math.min(highest, box.minH ?? 1))
  const w = held(whole(box.w, narrowest), narrowest, widest)
  return {
    ...box,
    w,
    h: held(whole(box.h, lowest), lowest, highest),
    x: held(whole(box.x, 0), 0, cols - w),
    y: Math.max(0, whole(box.y, 0)),
  }
}

function inOrderOf<Box extends GridBox>(boxes: readonly Box[], placed: readonly Box[]): Box[] {
  const byId = new Map(placed.map((box) => [box.id, box]))
  return boxes.map((box) => byId.get(box.id) ?? box)
}

/** The row at which a box comes to rest that moves up until something is in its way. */
function risenRow(box: GridBox, placed: readonly GridBox[]): number {
  let row = 0
  for (const other of placed) {
    if (overlapX(box, other) && other.y < box.y + box.h - 1) row = Math.max(row, Math.min(other.y + other.h, box.y))
  }
  return row
}

/** Floats all boxes to the top, without overlaps. */
export function compactGrid<Box extends GridBox>(boxes: readonly Box[], pinnedId?: string): Box[] {
  const placed: Box[] = []
  for (const box of inReadingOrder(boxes, pinnedId)) {
    let moved = { ...box, y: box.y > 0 ? risenRow(box, placed) : box.y }
    for (;;) {
      const inTheWay = placed.find((other) => boxesCollide(other, moved))
      if (!inTheWay) break
      moved = { ...moved, y: inTheWay.y + inTheWay.h }
    }
    placed.push(moved)
  }
  return inOrderOf(boxes, placed)
}

export function resolveGrid<Box extends GridBox>(boxes: readonly Box[], cols: number, pinnedId?: string): Box[] {
  return compactGrid(
    boxes.map((box) => clampBox(box, cols)),
    pinnedId,
  )
}

/** Each is one box that pushes others down. What overlaps after so many is settled by the compaction. */
const PUSHES = 10_000

/** Gives one box new values, and pushes the others out of its way. */
export function placeBox<Box extends GridBox>(
  boxes: readonly Box[],
  id: string,
  patch: Partial<GridPlacement>,
  cols: number,
): Box[] {
  if (!boxes.some((box) => box.id === id)) return [...boxes]
  const layout = boxes.map((box) => clampBox(box.id === id ? { ...box, ...patch } : box, cols))
  const pushing = layout.filter((box) => box.id === id)
  for (let pushes = 0; pushes < PUSHES; pushes++) {
    const pusher = pushing[pushes]
    if (!pusher) break
    for (const [index, box] of layout.entries()) {
      if (box.id === pusher.id || box.id === id || !boxesCollide(box, pusher)) continue
      const pushed = { ...box, y: pusher.y + pusher.h }
      layout[index] = pushed
      pushing.push(pushed)
    }
  }
  return compactGrid(layout, id)
}

export type GridDirection = 'left' | 'right' | 'up' | 'down'

const STEPS: Readonly<Record<GridDirection, readonly [dx: number, dy: number]>> = {
  left: [-1, 0],
  right: [1, 0],
  up: [0, -1],
  down: [0, 1],
}

/** Moves or resizes a box by one cell, as a key does. */
export function nudgeBox<Box extends GridBox>(
  boxes: readonly Box[],
  id: string,
  direction: GridDirection,
  cols: number,
  resize = false,
): Box[] {
  const box = boxes.find((each) => each.id === id)
  if (!box) return [...boxes]
  const [dx, dy] = STEPS[direction]
  if (resize) return placeBox(boxes, id, { w: box.w + dx, h: box.h + dy }, cols)
  if (direction === 'down') {
    const bottom = box.y + box.h
    const below = boxes.filter((other) => other.id !== id && other.y >= bottom && overlapX(other, box))
    const next = inReadingOrder(below)[0]
    // Only past its lower neighbour does the box stay down; the two trade places.
    if (next?.y === bottom) return placeBox(boxes, id, { y: next.y + next.h }, cols)
  }
  return placeBox(boxes, id, { x: box.x + dx, y: box.y + dy }, cols)
}

export const gridRows = (boxes: readonly GridPlacement[]): number =>
  boxes.reduce((rows, { y, h }) => Math.max(rows, y + h), 0)
