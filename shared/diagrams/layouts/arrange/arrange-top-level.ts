import { runEngineWithHandles } from '../engine/handles'
import { directionOf, type EngineSettings } from '../engine/settings'
import type { Frame, GraphEdge, GraphNode, Link, Point, Positions, SizedNode } from '../graph'
import { pairOf } from '../links'
import { boundsOf, DEFAULT_FRAME, placedBounds, placedBoxes } from '../measures'
import { arrangeOutline, type OutlineShape } from '../outline/arrange'
import { isOutlineForest } from '../outline/forest'
import { arrangeWithPacking } from '../packing/arrange'
import { arrangementPreset } from '../presets'
import { arrangeInSections } from '../sections/arrange'
import { foldLongFlow } from '../sections/fold'
import type { SectionDirection } from '../sections/plan'
import { findBackEdges } from './back-edges'
import { pushBelowOthers } from './clear-of-others'
import { markMainPath, straightenMainPath } from './main-path'
import { type PortsOf, type TopLevel, topLevelOf } from './top-level'

export interface TopLevelOptions<Edge extends GraphEdge = GraphEdge> {
  /** An id of `LAYOUT_PRESETS`; the first one when it is left out. */
  readonly preset?: string | undefined
  /** Only these boxes are arranged, and stay where they are as a whole. */
  readonly subset?: ReadonlySet<string> | undefined
  /** What the graph is shown in. */
  readonly frame?: Frame | undefined
  /** Where lines leave and arrive, for boxes with several handles. */
  readonly ports?: PortsOf<Edge> | undefined
  /** Boxes that should read as one straight line. */
  readonly mainPath?: readonly string[] | undefined
  /** What the layout engine is told beyond the preset. */
  readonly engineSettings?: EngineSettings | undefined
  /** Whether a flow that came out too small to read is folded. */
  readonly fold?: boolean | undefined
  /** Whether a large graph may be cut into its branches. */
  readonly pack?: boolean | undefined
  /** Places the boxes instead of the preset. */
  place?(nodes: readonly SizedNode[], edges: readonly Link[], frame: Frame): Positions
  /** Aborted when nobody waits for the answer any more. What has not begun by then never does. */
  readonly signal?: AbortSignal | undefined
}

const OUTLINES: Readonly<Partial<Record<string, OutlineShape>>> = {
  'fit-screen': 'columns',
  wrap: 'rows',
  compact: 'packed',
}

const SECTIONS: Readonly<Partial<Record<string, SectionDirection>>> = {
  'fit-screen': 'columns',
  wrap: 'rows',
  cascade: 'cascade',
}

/** Arranges what lies in no group; groups move as a whole. What found no place comes back as it was. */
export async function arrangeTopLevel<Node extends GraphNode, Edge extends GraphEdge>(
  nodes: readonly Node[],
  edges: readonly Edge[],
  options: TopLevelOptions<Edge>,
): Promise<readonly Node[]> {
  const graph = topLevelOf(nodes, edges, options)
  if (graph.nodes.length === 0 || (options.subset && graph.nodes.length <= 1)) return nodes
  const positions = await placeBoxes(graph, options)
  if (positions.size === 0) return nodes
  const offset = options.subset ? offsetInPlace(graph, positions) : { x: 0, y: 0 }
  return nodes.map((node) => {
    const place = positions.get(node.id)
    return place ? { ...node, position: { x: place.x + offset.x, y: place.y + offset.y } } : node
  })
}

async function placeBoxes(graph: TopLevel, options: Omit<TopLevelOptions, 'ports'>): Promise<Positions> {
  const { subset, frame = DEFAULT_FRAME, fold = true, pack = true, signal } = options
  if (options.place) return options.place(graph.nodes, graph.edges, frame)
  const preset = arrangementPreset(options.preset)
  const settings = { ...preset.options, ...options.engineSettings }
  const ids = new Set(graph.nodes.map(({ id }) => id))
  const path = [...new Set(options.mainPath)].filter((id) => ids.has(id))
  const { nodes, edges: lines } = path.length >= 2 ? markMainPath(graph.nodes, graph.edges, path) : graph
  const order = nodes.map(({ id }) => id)
  const back = findBackEdges(order, lines)
  const edges = lines.filter((edge) => !back.has(pairOf(edge)))

  const shape = OUTLINES[preset.id]
  if (!subset && shape && !graph.hasGroups && isOutlineForest(order, lines)) {
    const outline = arrangeOutline(nodes, edges, { shape, frame })
    if (outline) return outline
  }
  const direction = SECTIONS[preset.id]
  if (!subset && direction) return arrangeInSections(nodes, edges, frame, { directions: [direction], signal })

  const placed = pack
    ? await arrangeWithPacking(nodes, edges, settings, frame, { signal })
    : await runEngineWithHandles(nodes, edges, settings, signal)
  const folded = subset || !fold ? placed : await foldLongFlow(nodes, edges, settings, frame, placed, signal)
  if (path.length < 2 || folded !== placed) return folded
  return straightenMainPath(folded, nodes, path, directionOf(settings) === 'DOWN' ? 'down' : 'right')
}

/** Keeps the arranged boxes where they were as a whole, or lower, clear of the others. */
function offsetInPlace({ nodes, places, others }: TopLevel, positions: Positions): Point {
  const before = boundsOf(places)
  const after = placedBounds(positions, nodes)
  const offset = { x: before.x - after.x, y: before.y - after.y }
  return { x: offset.x, y: offset.y + pushBelowOthers(placedBoxes(positions, nodes), others, offset) }
}
