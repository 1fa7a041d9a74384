/*
 * Runs the layout engine and, where lines have given heights at their boxes, tries to do justice
 * to them. A layered graph in columns is run a second time with fixed ports, and that result is
 * taken only if it places as many boxes and crosses no more lines than the plain one. Other
 * arrangements keep their plain result, in which leaf boxes under one parent merely swap places.
 */
import type { Link, Point, Positions, SizedNode } from '../graph'
import { childLists, pairOf, parentLists } from '../links'
import { countCrossings } from './crossings'
import { type EngineEdge, type EngineNode, runLayoutEngine } from './run'
import { directionOf, type EngineSettings, isSidewaysLayered } from './settings'

/** Graphs whose lines leave their boxes at certain heights are arranged so that these lines cross least. */
export async function runEngineWithHandles(
  nodes: readonly SizedNode[],
  edges: readonly EngineEdge[],
  settings: EngineSettings,
  signal?: AbortSignal,
): Promise<Positions> {
  // Started before the handles are looked at, since its result is needed on each of the ways
  // below.
  const plainRun = runLayoutEngine(nodes, edges, settings, signal)
  const hasHandles = edges.some((edge) => edge.sourceOffset !== undefined || edge.targetOffset !== undefined)
  if (!hasHandles) return plainRun
  if (!isSidewaysLayered(settings)) return orderBySourceHandles(await plainRun, nodes, edges)
  const [plain, withPorts] = await Promise.all([plainRun, runEngineWithPorts(nodes, edges, settings, signal)])
  // The port run must have placed as many boxes as the plain one, or missing boxes could make its
  // crossings look fewer. At equal crossings the ports win.
  const isWhole = withPorts.size === plain.size
  return isWhole && countCrossings(withPorts, nodes, edges) <= countCrossings(plain, nodes, edges) ? withPorts : plain
}

/** A run in which each line keeps to its height at both ends. Lines at the same height of a box share one port. */
function runEngineWithPorts(
  nodes: readonly SizedNode[],
  edges: readonly EngineEdge[],
  settings: EngineSettings,
  signal?: AbortSignal,
): Promise<Positions> {
  const [leaving, arriving] =
    directionOf(settings) === 'LEFT' ? (['WEST', 'EAST'] as const) : (['EAST', 'WEST'] as const)
  const boxes = new Map(nodes.map((node) => [node.id, { node, ports: new Map<string, Port>() }]))
  // Counts across all boxes, so that no two ports of the graph share an id.
  let made = 0
  const portOf = (id: string, side: Side, offset: number | undefined): string => {
    const box = boxes.get(id)
    if (!box) return id
    // In a box 60 high, no offset gives 30, the middle, while 80 gives 60 and -5 gives 0.
    const y = Math.min(Math.max(offset ?? box.node.height / 2, 0), box.node.height)
    // Offsets of 20.2 and 20.4 both give 20 and so share a port, which stays at the height of the
    // first.
    const key = `${side} ${Math.round(y)}`
    const port = box.ports.get(key) ?? { id: `p${made++}`, side, x: side === 'EAST' ? box.node.width : 0, y }
    box.ports.set(key, port)
    return port.id
  }
  const known = edges.filter(({ source, target }) => boxes.has(source) && boxes.has(target))
  // Has to come before `withPorts` is built, because `portOf` fills the port lists of the boxes as
  // it goes.
  const lines = known.map((edge) => ({
    ...edge,
    ports: {
      source: portOf(edge.source, leaving, edge.sourceOffset),
      target: portOf(edge.target, arriving, edge.targetOffset),
    },
  }))
  const withPorts: EngineNode[] = [...boxes.values()].map(({ node, ports }) => ({
    ...node,
    settings: { 'elk.portConstraints': 'FIXED_POS' },
    ports: [...ports.values()].map(({ id, side, x, y }) => ({
      id,
      x,
      y,
      width: 0,
      height: 0,
      layoutOptions: { 'elk.port.side': side },
    })),
  }))
  return runLayoutEngine(withPorts, lines, settings, signal)
}

type Side = 'EAST' | 'WEST'

interface Port extends Point {
  readonly id: string
  readonly side: Side
}

/**
 * Gives the last boxes under a common parent, where they stand side by side and are of one size, the order in which
 * their lines leave the parent.
 */
export function orderBySourceHandles(
  positions: Positions,
  nodes: readonly SizedNode[],
  edges: readonly (Link & Pick<EngineEdge, 'sourceOffset'>)[],
): Positions {
  // A line back to its own box would otherwise make a leaf count as a parent.
  const links = edges.filter(({ source, target }) => source !== target)
  const children = childLists(links)
  const parents = parentLists(links)
  const sizes = new Map(nodes.map((node) => [node.id, node]))
  const ordered = new Map(positions)
  const rows = new Map<string, { id: string; offset: number; place: Point }[]>()
  const seen = new Set<string>()
  for (const edge of links) {
    const { source, target, sourceOffset: offset } = edge
    const size = sizes.get(target)
    const place = positions.get(target)
    // Several lines from the same parent still count as one parent.
    const isLeafOfOne = !children.has(target) && new Set(parents.get(target)).size === 1
    // Of parallel lines, the first one with an offset decides, as a pair is marked as seen only
    // after these checks.
    if (offset === undefined || !size || !place || !isLeafOfOne || seen.has(pairOf(edge))) continue
    seen.add(pairOf(edge))
    // Only boxes of equal size at the same rounded height share a row, so trading places covers no
    // new ground.
    const key = JSON.stringify([source, Math.round(place.y), size.width, size.height])
    const row = rows.get(key)
    if (row) row.push({ id: target, offset, place })
    else rows.set(key, [{ id: target, offset, place }])
  }
  for (const row of rows.values()) {
    const inOrder = row.toSorted((one, other) => one.offset - other.offset)
    const places = row.map(({ place }) => place).toSorted((one, other) => one.x - other.x)
    // With offsets 30 and 10 at x 0 and 100, the box with offset 10 moves to x 0 and the other to
    // x 100.
    for (const [at, place] of places.entries()) {
      const box = inOrder[at]
      if (box) ordered.set(box.id, place)
    }
  }
  return ordered
}
