import type { EngineEdge } from '../engine/run'
import { runLayoutEngine } from '../engine/run'
import { directionOf, type EngineSettings, isLayered, SETTING } from '../engine/settings'
import type { Frame, Link, Point, Positions, SizedNode } from '../graph'
import { fitZoom, largest, median, placedBounds, READABLE_ZOOM } from '../measures'
import { DEFAULT_NODE_SIZE } from '../node-facts'
import { isOneColumnFrame } from '../viewports'
import { arrangeInSections } from './arrange'

const LEAST_BOXES = 3
const STACK_GAP = 56
const FOLDED_SECTION_GAP = 88
/** A folded layout is kept when it can be shown so many times larger. */
const CLEARLY_LARGER = 1.25

/** The boxes in their order, when they form one simple chain. */
export function chainOrder(ids: readonly string[], edges: readonly Link[]): readonly string[] | undefined {
  if (ids.length < 2 || edges.length !== ids.length - 1) return undefined
  const known = new Set(ids)
  const next = new Map(edges.map(({ source, target }) => [source, target]))
  const entered = new Set(next.values())
  const isChain =
    next.size === edges.length && entered.size === edges.length && [...next].flat().every((id) => known.has(id))
  const starts = ids.filter((id) => !entered.has(id))
  if (!isChain || starts.length !== 1) return undefined
  const order: string[] = []
  for (let at = starts[0]; at !== undefined; at = next.get(at)) order.push(at)
  return order.length === ids.length ? order : undefined
}

/**
 * A flow that came out too small to read, folded: as one stack, or in sections. The layout as it was, when folding does
 * not make it clearly larger.
 */
export async function foldLongFlow(
  nodes: readonly SizedNode[],
  edges: readonly EngineEdge[],
  settings: EngineSettings,
  frame: Frame,
  layout: Positions,
  signal?: AbortSignal,
): Promise<Positions> {
  const zoomOf = (positions: Positions) => {
    const { width, height } = placedBounds(positions, nodes)
    return fitZoom(width, height, frame)
  }
  const direction = directionOf(settings)
  const canFold = nodes.length >= LEAST_BOXES && isLayered(settings) && ['RIGHT', 'DOWN'].includes(direction)
  if (!canFold || zoomOf(layout) >= READABLE_ZOOM) return layout

  const isDown = direction === 'DOWN'
  const isNarrow = isOneColumnFrame(frame.width, median(nodes.map(({ width }) => width)) ?? DEFAULT_NODE_SIZE.width)
  const chain = chainOrder(
    nodes.map(({ id }) => id),
    edges,
  )
  let folded: Positions | undefined
  if (!chain) {
    if (isDown || !(isNarrow || frame.height > frame.width)) return layout
    folded = await stackStages(nodes, edges, settings, signal)
  } else if (isNarrow) {
    const byId = new Map(nodes.map((node) => [node.id, node]))
    folded = stacked(chain.flatMap((id) => byId.get(id) ?? []).map((node) => ({ node, y: 0 })))
  } else {
    const directions = [isDown ? ('columns' as const) : ('rows' as const)]
    folded = await arrangeInSections(nodes, edges, frame, { directions, gap: FOLDED_SECTION_GAP, signal })
  }
  return folded && zoomOf(folded) >= zoomOf(layout) * CLEARLY_LARGER ? folded : layout
}

/** The engine's order of all boxes, one below the other. */
async function stackStages(
  nodes: readonly SizedNode[],
  edges: readonly EngineEdge[],
  settings: EngineSettings,
  signal: AbortSignal | undefined,
): Promise<Positions | undefined> {
  const oneByOne = {
    ...settings,
    [SETTING.direction]: 'DOWN',
    'elk.layered.layering.strategy': 'COFFMAN_GRAHAM',
    'elk.layered.layering.coffmanGraham.layerBound': '1',
  }
  const positions = await runLayoutEngine(nodes, edges, oneByOne, signal)
  const placed = nodes.flatMap((node) => {
    const place = positions.get(node.id)
    return place ? [{ node, ...place }] : []
  })
  if (placed.length < nodes.length) return undefined
  return stacked(placed.toSorted((one, other) => one.y - other.y || one.x - other.x))
}

/** Each box centred, at its height or lower, so that it stands clear of the one above. */
function stacked(boxes: readonly { readonly node: SizedNode; readonly y: number }[]): Positions {
  const widest = largest(boxes.map(({ node }) => node.width))
  const positions = new Map<string, Point>()
  let shift = 0
  let bottom: number | undefined
  for (const { node, y } of boxes) {
    if (bottom !== undefined && y + shift < bottom) shift = bottom + STACK_GAP - y
    positions.set(node.id, { x: (widest - node.width) / 2, y: y + shift })
    bottom = y + shift + node.height
  }
  return positions
}
