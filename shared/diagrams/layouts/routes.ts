// The ways of lines that run back against the flow, or that would pass through other boxes.

import type { Side } from './diagram-layout'
import type { Box, Point } from './graph'

/** How far a line runs straight out of a box before it turns. */
const STUB = 22
/** What a line keeps clear of a box on every side. */
const CLEARANCE = 14
const CORNER_RADIUS = 8

export interface RouteEnds {
  readonly sx: number
  readonly sy: number
  readonly tx: number
  readonly ty: number
  readonly sourceSide: Side
  readonly targetSide: Side
}

export interface Route {
  /** As SVG writes paths. */
  readonly path: string
  readonly labelX: number
  readonly labelY: number
}

const overTheTops = (source: Box, target: Box): RouteEnds => ({
  sx: source.x + source.width / 2,
  sy: source.y,
  tx: target.x + target.width / 2,
  ty: target.y,
  sourceSide: 'top',
  targetSide: 'top',
})

const roundTheRight = (source: Box, target: Box): RouteEnds => ({
  sx: source.x + source.width,
  sy: source.y + source.height / 2,
  tx: target.x + target.width,
  ty: target.y + target.height / 2,
  sourceSide: 'right',
  targetSide: 'right',
})

/** Where a line leaves and arrives whose target lies behind its source. Nothing for a line that runs with the flow. */
export function backEdgeSides(flowSide: Side, source: Box, target: Box): RouteEnds | undefined {
  switch (flowSide) {
    case 'right':
      return target.x + target.width <= source.x ? overTheTops(source, target) : undefined
    case 'left':
      return source.x + source.width <= target.x ? overTheTops(source, target) : undefined
    case 'bottom':
      return target.y + target.height <= source.y ? roundTheRight(source, target) : undefined
    case 'top':
      return source.y + source.height <= target.y ? roundTheRight(source, target) : undefined
  }
}

const inflateForRouting = ({ x, y, width, height }: Box): Box => ({
  x: x - CLEARANCE,
  y: y - CLEARANCE,
  width: width + 2 * CLEARANCE,
  height: height + 2 * CLEARANCE,
})

/** Whether a stretch along one axis enters the box. One that runs along its edge does not. */
const segmentHitsBox = (from: Point, to: Point, box: Box): boolean =>
  Math.min(from.x, to.x) < box.x + box.width &&
  Math.max(from.x, to.x) > box.x &&
  Math.min(from.y, to.y) < box.y + box.height &&
  Math.max(from.y, to.y) > box.y

const pathIsClear = (points: readonly Point[], boxes: readonly Box[]): boolean =>
  points.every((point, index) => {
    const next = points[index + 1]
    return !next || !boxes.some((box) => segmentHitsBox(point, next, box))
  })

const isVertical = ({ sourceSide }: RouteEnds) => sourceSide === 'top' || sourceSide === 'bottom'

const turned = ({ x, y }: Point): Point => ({ x: y, y: x })
const turnedBox = ({ x, y, width, height }: Box): Box => ({ x: y, y: x, width: height, height: width })

/** The plain way with one step in the middle, in a frame whose flow runs along x. */
function elbow(source: Point, target: Point): readonly Point[] {
  const middle = (source.x + target.x) / 2
  return [source, { x: middle, y: source.y }, { x: middle, y: target.y }, target]
}

/** The ends and boxes in a frame whose flow runs along x. */
function alongFlow(ends: RouteEnds, boxes: readonly Box[]) {
  const source = { x: ends.sx, y: ends.sy }
  const target = { x: ends.tx, y: ends.ty }
  const grown = boxes.map(inflateForRouting)
  return isVertical(ends)
    ? { source: turned(source), target: turned(target), grown: grown.map(turnedBox) }
    : { source, target, grown }
}

/** Whether the plain way of a line passes through one of the boxes. */
function elbowIsBlocked(ends: RouteEnds, boxes: readonly Box[]): boolean {
  const { source, target, grown } = alongFlow(ends, boxes)
  return !pathIsClear(elbow(source, target), grown)
}

const stubOf = (point: Point, side: Side): Point => ({
  x: point.x + (side === 'bottom' || side === 'right' ? STUB : -STUB),
  y: point.y,
})

/** A way round the other boxes, along the free lane that is nearest. Nothing when the plain way is free, or none is. */
export function detourRoute(ends: RouteEnds, obstacles: readonly Box[]): Route | undefined {
  if (!elbowIsBlocked(ends, obstacles)) return undefined
  const { source, target, grown } = alongFlow(ends, obstacles)
  const start = stubOf(source, ends.sourceSide)
  const end = stubOf(target, ends.targetSide)
  const middle = (source.y + target.y) / 2
  const lanes = new Set([source.y, target.y])
  for (const { y, height } of grown) lanes.add(y - CLEARANCE).add(y + height + CLEARANCE)

  const nearest = [...lanes].toSorted((one, other) => Math.abs(one - middle) - Math.abs(other - middle))
  const lane = nearest.find((y) => pathIsClear([start, { x: start.x, y }, { x: end.x, y }, end], grown))
  if (lane === undefined) return undefined

  const back = isVertical(ends) ? turned : (point: Point) => point
  const points = [source, start, { x: start.x, y: lane }, { x: end.x, y: lane }, end, target].map(back)
  const label = back({ x: (start.x + end.x) / 2, y: lane })
  return { path: roundedPolylinePath(withoutRepeats(points)), labelX: label.x, labelY: label.y }
}

const withoutRepeats = (points: readonly Point[]): readonly Point[] =>
  points.filter(({ x, y }, index) => {
    const before = points[index - 1]
    return !before || before.x !== x || before.y !== y
  })

/** The points joined by lines with rounded corners. */
export function roundedPolylinePath(points: readonly Point[]): string {
  const tokens = points.flatMap((point, index) => {
    const before = points[index - 1]
    const after = points[index + 1]
    if (!before) return ['M', point.x, point.y]
    if (!after) return ['L', point.x, point.y]
    const radius = Math.min(CORNER_RADIUS, distance(before, point) / 2, distance(point, after) / 2)
    const start = towards(point, before, radius)
    const end = towards(point, after, radius)
    return ['L', start.x, start.y, 'Q', point.x, point.y, end.x, end.y]
  })
  return tokens.join(' ')
}

const distance = (one: Point, other: Point) => Math.hypot(other.x - one.x, other.y - one.y)

const towards = (from: Point, to: Point, by: number): Point => ({
  x: from.x + by * Math.sign(to.x - from.x),
  y: from.y + by * Math.sign(to.y - from.y),
})
