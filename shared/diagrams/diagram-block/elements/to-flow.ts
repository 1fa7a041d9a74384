/*
 * Turns a diagram spec into the boxes and lines that the canvas draws. Both functions assign tones
 * from the same boxes and lines, so a line can take the colour of the box it leaves. Each result
 * keeps its source element in `madeFrom`, which the way back to a diagram builds on. Lines that
 * lack a box are dropped here, and repeated line ids are made unique before drawing.
 */
import { isFiniteNumber, isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import {
  type DiagramEdge,
  type DiagramNode,
  type DiagramSpec,
  isOneOf,
  LINE_STYLES,
  nodeText,
} from '@quendal/rich-content/figures/diagram-spec'
import { Position } from '@xyflow/react'
import { handleSides, inferFlowDirection, isCoupleEdge, type Side } from '../../layouts/diagram-layout'
import { GROUP_HANDLES, GROUP_KIND, groupsFirst, INFO_KIND } from '../../layouts/node-facts'
import { wordsIn } from '../faces/words'
import {
  BOX_KINDS,
  DIAGRAM_EDGE_KIND,
  type DiagramFlowEdge,
  type DiagramFlowNode,
  type DiagramNodeData,
  markerOf,
  REPORTING_LINE,
  strokeWidthOf,
} from './elements'
import { assignDiagramTones, type Tone } from './tones'

const POSITIONS: Readonly<Record<Side, Position>> = {
  top: Position.Top,
  bottom: Position.Bottom,
  left: Position.Left,
  right: Position.Right,
}

/**
 * The dot matters: a type that merely begins with the same letters is no information box.
 */
const isInfoBox = ({ nodeType }: Pick<DiagramNode, 'nodeType'>): boolean =>
  nodeType === INFO_KIND || nodeType.startsWith(`${INFO_KIND}.`)

const attributesOf = ({ metadata }: DiagramNode): unknown => (isRecord(metadata) ? metadata.attributes : undefined)

/**
 * The order decides: a group stays a group and an information box stays one in every kind of
 * diagram, and only then does the diagram's type count. Outside an erd, an 'entity' is drawn as a
 * table only if its metadata has a list of attributes; without one it is a plain box.
 */
function kindOf(node: DiagramNode, diagramType: string): string {
  if (node.isGroup) return GROUP_KIND
  if (isInfoBox(node)) return INFO_KIND
  if (diagramType === 'pedigree') return BOX_KINDS.person
  if (diagramType === 'timeline') return BOX_KINDS.event
  const isTable = node.nodeType === 'entity' && Array.isArray(attributesOf(node))
  return diagramType === 'erd' || isTable ? BOX_KINDS.entity : BOX_KINDS.box
}

const GROUP_SIZE = { width: 420, height: 260 }

/**
 * Zero, negative and non-finite lengths count as not given. A group with only a width of 600
 * becomes 600 by 260, while a plain box without lengths gives an empty object and so gets no style
 * at all.
 */
function sizeOf({ width, height, isGroup }: DiagramNode) {
  const given = {
    ...(isFiniteNumber(width) && width > 0 && { width }),
    ...(isFiniteNumber(height) && height > 0 && { height }),
  }
  return isGroup ? { ...GROUP_SIZE, ...given } : given
}

/** The canvas's library draws groups of its own under ours. */
const BARE_GROUP = 'border-0! bg-transparent! p-0! text-start! shadow-none!'

const COLUMNS = 3

/**
 * Three boxes to a row: index 4 lands in column 1 of row 1, at x 300 and y 250.
 */
const placeInGrid = (index: number) => ({
  x: (index % COLUMNS) * 200 + 100,
  y: Math.floor(index / COLUMNS) * 150 + 100,
})

/** Any other words than those of another shape mean a curve. */
const isCurve = (shape: string | undefined) => !shape || shape === 'bezier' || shape === 'default'

interface NodeOptions {
  readonly editing?: boolean
  /** Where lines leave and reach each box. */
  readonly sides?: { readonly source: Side; readonly target: Side }
  /** Boxes can be dragged out of their groups. */
  readonly freeChildren?: boolean
}

/** The diagram's boxes as a canvas draws them. */
export function diagramToFlowNodes(
  diagram: DiagramSpec,
  { editing = false, sides = handleSides(inferFlowDirection(diagram)), freeChildren = false }: NodeOptions = {},
): readonly DiagramFlowNode[] {
  // Information boxes stay out, so their colours don't affect whether the diagram counts as
  // uncoloured. They find no tone in the result and get nodeData's 'slate'.
  const tones = assignDiagramTones(
    diagram.nodes.filter((node) => !isInfoBox(node)),
    diagram.edges,
  )
  // React Flow wants a parent earlier in the list than its children. `of` keeps the original box,
  // so that `madeFrom` doesn't pick up the canvas's `type`. The index used for grid places counts
  // in this new order.
  const ordered = groupsFirst(diagram.nodes.map((node) => ({ ...node, type: kindOf(node, diagram.type), of: node })))
  return ordered.map(({ type, of: node }, index): DiagramFlowNode => {
    const size = sizeOf(node)
    // With `extent` a child can't be dragged out of its group, and with `expandParent` the group
    // grows when the child is pushed against its edge. `freeChildren` drops both but keeps the
    // parent, so positions stay relative to the group.
    return {
      id: node.id,
      type,
      // The type promises a place, but a diagram that was changed by hand may lack one.
      position: (node.position as DiagramNode['position'] | undefined) ?? placeInGrid(index),
      sourcePosition: POSITIONS[sides.source],
      targetPosition: POSITIONS[sides.target],
      data: nodeData(node, { editing, diagramType: diagram.type, tone: tones.nodes.get(node.id) }),
      ...(node.parentId !== undefined && {
        parentId: node.parentId,
        ...(!freeChildren && { extent: 'parent' as const, expandParent: true }),
      }),
      ...(Object.keys(size).length > 0 && { style: size }),
      ...(type === GROUP_KIND && { className: BARE_GROUP }),
    }
  })
}

interface ShownAs {
  readonly editing: boolean
  readonly diagramType: string
  readonly tone: Tone | undefined
}

/**
 * An information box gets its label as both `text` and `title`, since notes read one and frames
 * the other. On the way back `spec_type` decides which of the two is the label, so an edit must
 * change the right one.
 */
function nodeData(node: DiagramNode, { editing, diagramType, tone = 'slate' }: ShownAs): DiagramNodeData {
  const { description, details, gender, affected, deceased, proband, birthYear, deathYear, generation } = node
  const { nodeType, color, icon, shape, borderStyle, textAlign, groupStyle = 'dashed' } = node
  const label = nodeText(node)
  return {
    madeFrom: node,
    label,
    isGroup: node.isGroup === true,
    groupStyle,
    ...{ editing, nodeType, diagramType, tone, description, details },
    ...{ gender, affected, deceased, proband, birthYear, deathYear, generation },
    ...{ color, icon, shape, borderStyle, textAlign },
    attributes: attributesOf(node),
    hasExplicitWidth: isFiniteNumber(node.width),
    ...(isInfoBox(node) && {
      spec_type: nodeType === INFO_KIND ? 'info.note' : nodeType,
      text: stringOrEmpty(node.label),
      title: stringOrEmpty(node.label),
    }),
  }
}

const HANDLES = { source: 'output', target: 'input' } as const

/**
 * Frames are tested before the other information boxes, so they get the handles of groups. The
 * others get no handle id.
 */
function handleOf(node: DiagramNode | undefined, end: 'source' | 'target'): string | undefined {
  if (!node) return undefined
  if (node.isGroup || node.nodeType === 'info.frame') return GROUP_HANDLES[end]
  return isInfoBox(node) ? undefined : HANDLES[end]
}

/** The diagram's lines as a canvas draws them. Those whose boxes aren't there are left out. */
export function diagramToFlowEdges(diagram: DiagramSpec): readonly DiagramFlowEdge[] {
  const { type, renderHints, edges } = diagram
  const nodes = new Map(diagram.nodes.map((node) => [node.id, node]))
  // This takes all lines, before any are dropped or renamed. The tones are therefore keyed by the
  // ids in the spec, and the lookup below must use `edge.id`, not the id made for the canvas.
  const tones = assignDiagramTones(
    diagram.nodes.filter((node) => !isInfoBox(node)),
    edges,
  )
  // Only an explicit false hides the labels; a missing hint shows them. The label itself stays on
  // the line either way, so hiding it doesn't lose it when the canvas is turned back into a
  // diagram.
  const showLabel = renderHints.showEdgeLabels !== false && type !== 'pedigree' && type !== 'orgchart'
  const drawn = edges.filter((edge) => {
    const hasEnds = nodes.has(edge.source) && nodes.has(edge.target)
    if (!hasEnds) console.warn(`Diagram edge ${edge.id} references missing nodes`, edge)
    return hasEnds
  })
  // Matched to `drawn` by index, so both must keep the same order and length.
  const ownIds = idsOfTheirOwn(drawn)
  return drawn.map((edge, index): DiagramFlowEdge => {
    const { source, target, relationship } = edge
    const marker = markerOf(edge)
    const label = wordsIn(edge.label)
    // In an org chart a curve becomes a reporting line, while a chosen 'step' stays. The reporting
    // shape is not among those the way back accepts, so it is stored as 'bezier' again and becomes
    // a reporting line at the next drawing.
    return {
      id: ownIds[index] ?? edge.id,
      source,
      target,
      sourceHandle: handleOf(nodes.get(source), 'source'),
      targetHandle: handleOf(nodes.get(target), 'target'),
      type: DIAGRAM_EDGE_KIND,
      animated: edge.animated === true,
      ...(label && { label }),
      data: {
        madeFrom: edge,
        lineStyle: isOneOf(edge.lineStyle, LINE_STYLES) ? edge.lineStyle : edge.dashed ? 'dashed' : 'solid',
        color: edge.color || 'auto',
        strokeWidth: strokeWidthOf(edge.strokeWidth),
        marker,
        hideArrows: renderHints.hideArrows === true,
        arrow: marker !== 'none',
        edgeType: type === 'orgchart' && isCurve(edge.type) ? REPORTING_LINE : edge.type || 'bezier',
        relationship,
        tone: tones.edges.get(edge.id) ?? 'slate',
        showLabel,
        across: isCoupleEdge({ data: { relationship } }),
      },
    }
  })
}

/** A canvas draws one line for each id. */
function idsOfTheirOwn(edges: readonly DiagramEdge[]): readonly string[] {
  // All given ids are taken from the start, so a made-up id can't collide with one that comes
  // later. For a, a, a__dup1 the second line finds a__dup1 taken and becomes a__dup2, and the
  // third keeps its id.
  const taken = new Set(edges.map(({ id }) => id))
  const repeats = new Map<string, number>()
  return edges.map(({ id }) => {
    let repeat = repeats.get(id)
    if (repeat === undefined) {
      // The first line with an id keeps it. The count stored here lets later repeats go on from
      // the last number tried.
      repeats.set(id, 0)
      return id
    }
    let ownId: string
    do {
      repeat += 1
      ownId = `${id}__dup${repeat}`
    } while (taken.has(ownId))
    repeats.set(id, repeat)
    taken.add(ownId)
    console.warn(
      `Diagram edge id "${id}" is duplicated in this diagram's data; rendering it as "${ownId}" so both edges stay visible.`,
    )
    return ownId
  })
}
