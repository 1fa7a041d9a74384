/*
 * Turns a loosely written diagram into a complete one. Each box and line is first checked and
 * filled in by itself, then the boxes are looked at together. That second look has an order: ids
 * are made unique before groups are resolved, because groups are found by id. For boxes and lines
 * the source's fields are spread first and the worked-out ones over them, so fields that aren't
 * known here pass through.
 */
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import {
  DEFAULT_RENDER_HINTS,
  type DiagramEdge,
  type DiagramLayout,
  type DiagramNode,
  type DiagramPoint,
  type DiagramSpec,
  LAYOUT_ALGORITHMS,
} from './diagram-spec'
import { iconComponentName } from './icon-names'
import { defaultNodePosition, nodeLookDefaults } from './looks'
import { soundParents } from './parents'
import { edgeEndpoints, idText, isOneOf, nodeDescription } from './source-elements'

/** A diagram as it was stored or made elsewhere: all but its list of boxes may be missing. */
export interface DiagramSource {
  readonly nodes: readonly unknown[]
  readonly edges?: unknown
  readonly type?: unknown
  readonly layout?: unknown
  readonly renderHints?: unknown
}

type Source = Readonly<Record<string, unknown>>

const filled = (value: unknown): value is string => typeof value === 'string' && value !== ''

/** No canvas reaches further. Very large numbers, which a text can hold, are none that a style can name. */
const FURTHEST = 10_000_000

/**
 * A side of exactly this length still counts as drawable; only a larger number is dropped. What
 * isn't a finite number is not judged here and stays as it is.
 */
const LARGEST_SIDE = 100_000

/** Nothing for a length that can't be drawn. The box is then as large as its words need. */
const drawableSide = (length: unknown) => (isFiniteNumber(length) && length > LARGEST_SIDE ? undefined : length)

/**
 * NaN and the infinities fail the first test, so a point with one of them gives way to a default
 * place.
 */
const isOnCanvas = (value: unknown) => isFiniteNumber(value) && Math.abs(value) <= FURTHEST

export const isPoint = (value: unknown): value is DiagramPoint =>
  isRecord(value) && isOnCanvas(value.x) && isOnCanvas(value.y)

/**
 * The diagram with all that it left open. What it says itself stays, so doing this again changes nothing. Left out are
 * only boxes without an id and lines without two ends, which no canvas could draw.
 */
export function normalizeDiagramSpec(diagram: DiagramSource): DiagramSpec {
  const type = filled(diagram.type) ? diagram.type : 'flowchart'
  const nodeSources = diagram.nodes
  const edgeSources = Array.isArray(diagram.edges) ? diagram.edges : []
  // The index is that in the source list, so a box that is left out leaves a gap in the default
  // places and doesn't move the ones after it.
  const nodes = nodeSources.flatMap((node, index) => completeNode(node, index, type) ?? [])
  const edges = edgeSources.flatMap((edge, index) => completeEdge(edge, index) ?? [])
  // Counted before ids and groups are mended, as neither of those steps removes a box. A count
  // that the source already carries stays when nothing is left out this time.
  const skipped = { nodes: nodeSources.length - nodes.length, edges: edgeSources.length - edges.length }
  return {
    ...diagram,
    ...((skipped.nodes > 0 || skipped.edges > 0) && { skipped }),
    type,
    nodes: inSoundGroups(withIdsOfTheirOwn(nodes)),
    edges,
    layout: completeLayout(diagram.layout, type),
    renderHints: { ...DEFAULT_RENDER_HINTS, ...(isRecord(diagram.renderHints) && diagram.renderHints) },
  }
}

function completeNode(node: unknown, index: number, diagramType: string): DiagramNode | undefined {
  const id = isRecord(node) && idText(node.id)
  if (!isRecord(node) || !filled(id)) return undefined
  // The first filled one counts, so an empty nodeType gives way to type.
  const nodeType = [node.nodeType, node.type].find(filled) ?? 'default'
  const isGroup = node.isGroup === true
  const { details } = node
  const label = node.label || node.name
  const description = nodeDescription(node)
  const look = nodeLookDefaults({ diagramType, nodeType, label, description, details, isGroup })
  const [width, height] = [drawableSide(node.width), drawableSide(node.height)]
  // A side that is too long has to be overwritten with undefined, since the spread above has
  // already copied it: a width of 200000 would otherwise stay. A group then gets 420 by 260, as it
  // has no size from words to fall back on. Colour is filled in when it is empty too, shape and
  // border only when they are null or missing.
  const complete = {
    ...node,
    ...(width !== node.width && { width }),
    ...(height !== node.height && { height }),
    ...(label !== undefined && { label }),
    ...(description !== undefined && { description }),
    id,
    nodeType,
    position: isPoint(node.position) ? node.position : defaultNodePosition(index, diagramType),
    ...(isGroup && {
      width: width ?? 420,
      height: height ?? 260,
      groupStyle: node.groupStyle ?? 'dashed',
    }),
    color: node.color || look.color,
    icon: typeof node.icon === 'string' ? iconComponentName(node.icon) : look.icon,
    shape: node.shape ?? look.shape,
    borderStyle: node.borderStyle ?? look.borderStyle,
    textAlign: node.textAlign ?? look.textAlign,
  }
  return complete as DiagramNode
}

/** Of two boxes with one id a canvas draws one. The second gets an id of its own; all lines stay with the first. */
function withIdsOfTheirOwn(nodes: readonly DiagramNode[]): readonly DiagramNode[] {
  // Holds all ids from the start, also those further down, so that a new id can't take one that a
  // later box brings along. With "a", "a" and "a__dup1" the second box becomes "a__dup2".
  const taken = new Set(nodes.map(({ id }) => id))
  if (taken.size === nodes.length) return nodes
  const seen = new Set<string>()
  // Where the search goes on for the next box with the same id, so that many equal ids don't each
  // count up from 1 again.
  const lastNumbers = new Map<string, number>()
  return nodes.map((node) => {
    if (!seen.has(node.id)) {
      seen.add(node.id)
      return node
    }
    let number = lastNumbers.get(node.id) ?? 0
    let id: string
    do {
      number += 1
      id = `${node.id}__dup${number}`
    } while (taken.has(id))
    taken.add(id)
    lastNumbers.set(node.id, number)
    return { ...node, id }
  })
}

/**
 * Takes the parent off each box and puts back only one that soundParents confirms. That map is
 * keyed by id, so two boxes with one id would share a parent.
 */
function inSoundGroups(nodes: readonly DiagramNode[]): readonly DiagramNode[] {
  const named = nodes.map((node) => ({ ...node, parentId: idText(node.parentId) as string | undefined }))
  const parents = soundParents(named)
  return named.map(({ parentId: _, ...node }) => {
    const parentId = parents.get(node.id)
    return parentId === undefined ? node : { ...node, parentId }
  })
}

const isCouple = (relationship: unknown) => relationship === 'marriage' || relationship === 'divorced'

function completeEdge(edge: unknown, index: number): DiagramEdge | undefined {
  if (!isRecord(edge)) return undefined
  const { source, target } = edgeEndpoints(edge)
  if (!filled(source) || !filled(target)) return undefined
  const lineStyle = edge.lineStyle ?? (edge.dashed ? 'dashed' : 'solid')
  // A marker that is given wins over arrow and relationship. The arrow below is then derived from
  // the marker, so the two can't contradict each other, and a second run comes to the same result.
  const marker = edge.marker ?? (edge.arrow === false || isCouple(edge.relationship) ? 'none' : 'end')
  const complete = {
    ...edge,
    id: idText(edge.id) || `edge_${source}_to_${target}_${index}`,
    source,
    target,
    type: edge.type && edge.type !== 'default' ? edge.type : 'bezier',
    color: edge.color || 'auto',
    lineStyle,
    dashed: lineStyle === 'dashed' || edge.dashed === true,
    strokeWidth: edge.strokeWidth ?? 2,
    marker,
    arrow: marker !== 'none',
    animated: edge.animated === true,
  }
  return complete as DiagramEdge
}

function completeLayout(layout: unknown, diagramType: string): DiagramLayout {
  const asked: Source = isRecord(layout) ? layout : {}
  // Ids on the path are made text like those of the boxes, so that 7 still finds the box "7".
  const path = Array.isArray(asked.mainPath) && asked.mainPath.length >= 2 ? asked.mainPath.map(idText) : undefined
  return {
    direction: filled(asked.direction) ? asked.direction : 'TB',
    spacing: asked.spacing ?? 100,
    algorithm: isOneOf(asked.algorithm, LAYOUT_ALGORITHMS)
      ? asked.algorithm
      : diagramType === 'pedigree'
        ? 'pedigree'
        : 'flow',
    ...(filled(asked.core) && { core: asked.core }),
    ...(path && { mainPath: path.filter((id) => typeof id === 'string') }),
  }
}
