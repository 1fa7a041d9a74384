import type { Box, Frame, Point, Positions, Size, SizedNode } from './graph'

/** Below it a diagram is too small to read. */
export const READABLE_ZOOM = 0.85

/** A later candidate replaces the best one only when it is this much better, so that roundings decide nothing. */
export const CLEARLY_BETTER = 1.0001

/** Where no canvas says how large it is. */
export const DEFAULT_FRAME: Frame = { width: 1280, height: 760 }

/** Between the boxes of a grid. */
const GRID_GAP = 36
const STAGGER_FACTOR = 0.4

/** The sizes of an org chart that is drawn outside a canvas. */
export const ORG_CHART_CARD = {
  width: 240,
  height: 136,
  gapX: 32,
  gapY: 72,
  padding: 60,
  stackThreshold: 5,
  stackGapY: 18,
  stackTrunkGap: 56,
} as const

export const median = (values: readonly number[]): number | undefined =>
  values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)]

// A spread hands each value over as an argument, of which a call takes only so many.
export const largest = (values: Iterable<number>, atLeast = Number.NEGATIVE_INFINITY): number => {
  let found = atLeast
  for (const value of values) if (value > found) found = value
  return found
}

export const smallest = (values: Iterable<number>, atMost = Number.POSITIVE_INFINITY): number => {
  let found = atMost
  for (const value of values) if (value < found) found = value
  return found
}

/** The largest zoom at which an area of this size is seen whole. */
export const fitZoom = (width: number, height: number, frame: Size): number =>
  Math.min(frame.width / Math.max(width, 1), frame.height / Math.max(height, 1))

const NOTHING: Box = { x: 0, y: 0, width: 0, height: 0 }

export function boundsOf(boxes: readonly Box[]): Box {
  if (boxes.length === 0) return NOTHING
  const x = smallest(boxes.map((box) => box.x))
  const y = smallest(boxes.map((box) => box.y))
  return {
    x,
    y,
    width: largest(boxes.map((box) => box.x + box.width)) - x,
    height: largest(boxes.map((box) => box.y + box.height)) - y,
  }
}

/** The boxes that have found a place. */
export const placedBoxes = (positions: Positions, nodes: readonly SizedNode[]): (Box & SizedNode)[] =>
  nodes.flatMap((node) => {
    const position = positions.get(node.id)
    return position ? { id: node.id, width: node.width, height: node.height, x: position.x, y: position.y } : []
  })

export const placedBounds = (positions: Positions, nodes: readonly SizedNode[]): Box =>
  boundsOf(placedBoxes(positions, nodes))

export const moved = (positions: Positions, by: Point): Positions =>
  new Map([...positions].map(([id, { x, y }]) => [id, { x: x + by.x, y: y + by.y }]))

/** Boxes without lines, in a grid of about the frame's proportions: right of the rest for `columns`, else below it. */
export function packGrid(
  nodes: readonly SizedNode[],
  { beside, offset, frame }: { readonly beside: boolean; readonly offset: number; readonly frame: Size },
): Positions {
  const width = largest(nodes.map((node) => node.width)) + GRID_GAP
  const height = largest(nodes.map((node) => node.height)) + GRID_GAP
  const columns = Math.max(1, Math.round(Math.sqrt((nodes.length * height * frame.width) / (width * frame.height))))
  return new Map(
    nodes.map(({ id }, index) => [
      id,
      {
        x: (index % columns) * width + (beside ? offset : 0),
        y: Math.floor(index / columns) * height + (beside ? 0 : offset),
      },
    ]),
  )
}

/** How far each row of a cascade steps to the right of the one above it. */
export const staggerStep = (length: number, count: number): number =>
  count > 1 ? (length * STAGGER_FACTOR) / (count - 1) : 0

/** At most so many of the values, spread evenly from the first to the last. */
export function spreadEvenly<Value>(values: readonly Value[], atMost: number): readonly Value[] {
  if (values.length <= atMost) return values
  const step = (values.length - 1) / (atMost - 1)
  const places = Array.from({ length: atMost }, (_, at) => Math.round(at * step))
  return places.flatMap((place) => values.slice(place, place + 1))
}
