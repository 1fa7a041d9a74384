// What is seen first of a graph, and what stays in its place when the graph changes.
import type { Box, Link, Point, Size } from '@quendal/diagrams/layouts/graph'
import { boundsOf, fitZoom, smallest } from '@quendal/diagrams/layouts/measures'
import { horizontalFit, rootIds } from '@quendal/diagrams/layouts/viewports'
import type { Viewport } from '@xyflow/react'

/** All of it, its top at a readable zoom, what was seen before, moved by (dx, dy), or what the host says. */
export type ViewPlan =
  { readonly kind: 'fit' } | TopPlan | HoldPlan | { readonly kind: 'view'; readonly viewport: Viewport }

interface HoldPlan {
  readonly kind: 'hold'
  readonly dx: number
  readonly dy: number
  /** What is held lies under a person's pointer, so nothing is seen to move. The view is then the person's. */
  readonly isPressed?: boolean
}

/** The row to begin with. */
interface TopPlan extends Box {
  readonly kind: 'top'
  readonly zoom: number
  /** What all boxes take. */
  readonly graph: Box
}

export interface PlacedBox extends Point {
  readonly id: string
}

interface FirstView {
  readonly nodes: readonly PlacedBox[]
  readonly edges: readonly Link[]
  /** The size that boxes count with. */
  readonly box: Size
  readonly pane: Size | undefined
  /** At which a graph can be read. */
  readonly zoom: number
  /** A graph that doesn't fit opens at its top, whatever its starts are. */
  readonly topOnly: boolean
}

const FIT: ViewPlan = { kind: 'fit' }
const SAME_ROW = 1

export function firstViewPlan({ nodes, edges, box, pane, zoom, topOnly }: FirstView): ViewPlan {
  if (!pane || pane.width <= 0 || pane.height <= 0 || nodes.length === 0) return FIT
  const graph = spanOf(nodes, box)
  if (fitZoom(graph.width, graph.height, pane) >= zoom) return FIT
  const top = (x: number, y: number, width: number): ViewPlan => {
    return { kind: 'top', x, y, width, height: box.height, zoom, graph }
  }
  if (topOnly) return top(graph.x, graph.y, graph.width)

  const roots = new Set(rootIds(nodes, edges))
  const starts = roots.size === 0 ? nodes : nodes.filter(({ id }) => roots.has(id))
  const y = smallest(starts.map((start) => start.y))
  const row = starts.filter((start) => start.y <= y + SAME_ROW)
  const span = spanOf(row, box)
  if (row.length > 1 && span.width * zoom <= pane.width) return top(span.x, y, span.width)
  const middle = span.x + span.width / 2
  const centre = row
    .map(({ x }) => ({ x, distance: Math.abs(x + box.width / 2 - middle) }))
    .reduce((nearest, one) => (one.distance < nearest.distance ? one : nearest))
  return top(centre.x, y, box.width)
}

const TOP_ROOM = 32
const EDGE_ROOM = 12

/**
 * The view that begins with the row: at the top, or in the middle where the graph goes on above it. No side of the view
 * stays empty while boxes are cut off at the other, and what fits stands in the middle.
 */
export function topViewport({ zoom: wanted, graph, ...row }: TopPlan, pane: Size, topInset: number): Viewport {
  const { zoom, x } = horizontalFit(row.x, row.x + row.width, pane.width, wanted)
  const from = topInset + TOP_ROOM
  const isTopmost = (row.y - graph.y) * zoom <= TOP_ROOM
  const middle = (from + pane.height - EDGE_ROOM - row.height * zoom) / 2
  const y = (isTopmost ? from : middle) - row.y * zoom
  return {
    zoom,
    x: x + shiftToFill(graph.x * zoom + x, graph.width * zoom, EDGE_ROOM, pane.width - EDGE_ROOM),
    y: y + shiftToFill(graph.y * zoom + y, graph.height * zoom, from, pane.height - EDGE_ROOM),
  }
}

function shiftToFill(start: number, length: number, from: number, to: number): number {
  const end = start + length
  if (length <= to - from) return (from + to - length) / 2 - start
  if (start > from && end > to) return -Math.min(start - from, end - to)
  if (start < from && end < to) return Math.min(from - start, to - end)
  return 0
}

const spanOf = (nodes: readonly Point[], { width, height }: Size): Box =>
  boundsOf(nodes.map(({ x, y }) => ({ x, y, width, height })))

export interface ShownGraph {
  readonly edges: readonly Link[]
  readonly positions: ReadonlyMap<string, Point>
}

/** The box that a person most likely looks at, since something has changed beside it. */
export function holdAnchor(before: ShownGraph, now: ShownGraph): string | undefined {
  const isCommon = (id: string) => before.positions.has(id) && now.positions.has(id)
  const pairOf = ({ source, target }: Link) => JSON.stringify([source, target])
  const formerPairs = new Set(before.edges.map(pairOf))
  const pairs = new Set(now.edges.map(pairOf))
  const changes = [
    now.edges.find(({ source, target }) => !before.positions.has(target) && isCommon(source)),
    before.edges.find(({ source, target }) => !now.positions.has(target) && isCommon(source)),
    now.edges.find((edge) => !formerPairs.has(pairOf(edge)) && isCommon(edge.source)),
    before.edges.find((edge) => !pairs.has(pairOf(edge)) && isCommon(edge.source)),
  ]
  return changes.find((edge) => edge)?.source ?? [...now.positions.keys()].find(isCommon)
}

/** By how much most boxes have moved, or else that one. */
export function holdShift(
  before: ReadonlyMap<string, Point>,
  now: ReadonlyMap<string, Point>,
  anchor: string | undefined,
): Point {
  const moves = new Map<string, { readonly move: Point; count: number }>()
  let common = 0
  for (const [id, { x, y }] of now) {
    const former = before.get(id)
    if (!former) continue
    common += 1
    const move = { x: Math.round(x - former.x), y: Math.round(y - former.y) }
    const key = `${move.x} ${move.y}`
    const known = moves.get(key) ?? { move, count: 0 }
    known.count += 1
    moves.set(key, known)
  }
  const most = [...moves.values()].reduce((best, one) => (one.count > best.count ? one : best), {
    move: { x: 0, y: 0 },
    count: 0,
  })
  if (common > 0 && most.count * 2 >= common) return most.move
  const from = anchor === undefined ? undefined : before.get(anchor)
  const to = anchor === undefined ? undefined : now.get(anchor)
  return from && to ? { x: to.x - from.x, y: to.y - from.y } : { x: 0, y: 0 }
}
