import type { Box, Point, Positions, SizedNode } from '../graph'
import { placedBoxes } from '../measures'
import type { EngineEdge } from './run'

type Segment = readonly [Point, Point]

const SAME_POINT = 0.5

const isSamePoint = (one: Point, other: Point) =>
  Math.abs(one.x - other.x) <= SAME_POINT && Math.abs(one.y - other.y) <= SAME_POINT

/** On which side of the line through a segment the point lies: above 0, below 0, or on it. */
const sideOf = ([start, end]: Segment, point: Point) =>
  Math.sign((end.x - start.x) * (point.y - start.y) - (end.y - start.y) * (point.x - start.x))

const isSplitBy = (one: Segment, other: Segment) => sideOf(other, one[0]) * sideOf(other, one[1]) < 0

function cross(one: Segment, other: Segment): boolean {
  const isJoined = one.some((point) => other.some((end) => isSamePoint(point, end)))
  return !isJoined && isSplitBy(one, other) && isSplitBy(other, one)
}

/** The straight line between the two sides that face each other; between the left ones where neither does. */
function segmentOf({ sourceOffset, targetOffset }: EngineEdge, source: Box, target: Box): Segment {
  const isBehind = source.x + source.width <= target.x
  const isBefore = target.x + target.width <= source.x
  return [
    { x: isBehind ? source.x + source.width : source.x, y: source.y + (sourceOffset ?? source.height / 2) },
    { x: isBefore ? target.x + target.width : target.x, y: target.y + (targetOffset ?? target.height / 2) },
  ]
}

/** How many pairs of lines cross, if each ran straight. */
export function countCrossings(
  positions: Positions,
  nodes: readonly SizedNode[],
  edges: readonly EngineEdge[],
): number {
  const boxes = new Map(placedBoxes(positions, nodes).map((box) => [box.id, box]))
  const segments = edges.flatMap((edge) => {
    const source = boxes.get(edge.source)
    const target = boxes.get(edge.target)
    return source && target && source !== target ? [segmentOf(edge, source, target)] : []
  })
  // From left to right, so that only lines that share a stretch are compared.
  const left = (segment: Segment) => Math.min(segment[0].x, segment[1].x)
  const right = (segment: Segment) => Math.max(segment[0].x, segment[1].x)
  const sorted = segments.toSorted((one, other) => left(one) - left(other))
  let crossings = 0
  for (const [at, one] of sorted.entries()) {
    for (let next = at + 1; next < sorted.length; next += 1) {
      const other = sorted[next]
      if (!other || left(other) > right(one)) break
      if (cross(one, other)) crossings += 1
    }
  }
  return crossings
}
