/*
 * Helps a chosen path to run straight in two steps around an engine run: the first orders and
 * marks what goes in, the second shifts the boxes that came out. Both take the path as a list of
 * ids and return new collections, leaving their input as it is.
 */
import type { EngineEdge } from '../engine/run'
import type { Box, Point, Positions, SizedNode } from '../graph'
import { pairOf } from '../links'
import { placedBoxes } from '../measures'

const CLEARANCE = 16

/** The boxes and lines of a path first, with its lines marked, so that the engine keeps it straight. */
export function markMainPath<Node extends SizedNode>(
  nodes: readonly Node[],
  edges: readonly EngineEdge[],
  path: readonly string[],
): { readonly nodes: readonly Node[]; readonly edges: readonly EngineEdge[] } {
  const places = new Map(path.map((id, index) => [id, index]))
  // Boxes off the path all share the place after its end, and as the sort is stable they keep
  // their order among themselves.
  const placeOf = ({ id }: Node) => places.get(id) ?? path.length
  // The slice drops the first id, so the index points at the box before the target: a, b, c gives
  // a>b and b>c.
  const steps = new Set(path.slice(1).map((target, index) => pairOf({ source: path[index] ?? '', target })))
  const isOnPath = (edge: EngineEdge) => steps.has(pairOf(edge))
  return {
    nodes: nodes.toSorted((one, other) => placeOf(one) - placeOf(other)),
    edges: [
      ...edges.filter(isOnPath).map((edge) => ({ ...edge, isMain: true })),
      ...edges.filter((edge) => !isOnPath(edge)),
    ],
  }
}

const areClear = (one: Box, other: Box) =>
  one.x + one.width + CLEARANCE <= other.x ||
  other.x + other.width + CLEARANCE <= one.x ||
  one.y + one.height + CLEARANCE <= other.y ||
  other.y + other.height + CLEARANCE <= one.y

/** The later boxes of the path on the middle line of its first one, wherever that keeps them clear of all others. */
export function straightenMainPath(
  positions: Positions,
  nodes: readonly SizedNode[],
  path: readonly string[],
  direction: 'right' | 'down',
): Positions {
  const boxes = new Map(placedBoxes(positions, nodes).map((box) => [box.id, box]))
  const [first, ...later] = path.flatMap((id) => boxes.get(id) ?? [])
  if (!first) return positions
  const straight = new Map(positions)
  for (const box of later) {
    // Beside a first box at y 0 with height 100, a box of height 40 goes to y 30 when the flow
    // runs right.
    const place: Point =
      direction === 'right'
        ? { x: box.x, y: first.y + (first.height - box.height) / 2 }
        : { x: first.x + (first.width - box.width) / 2, y: box.y }
    const centred = { ...box, ...place }
    const isFree = [...boxes.values()].every((other) => other.id === box.id || areClear(centred, other))
    if (!isFree) continue
    // Later boxes must be checked against the new place, not the one this box has left.
    boxes.set(box.id, centred)
    straight.set(box.id, place)
  }
  return straight
}
