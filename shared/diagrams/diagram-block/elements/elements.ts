// What the boxes and lines of a canvas carry, so that they can be drawn, and become a diagram again.
import type { DiagramEdge, DiagramNode, EdgeMarker, LineStyle } from '@quendal/rich-content/figures/diagram-spec'
import type { Edge, Node } from '@xyflow/react'
import type { Tone } from './tones'

/** The canvas's type of all lines of diagrams. */
export const DIAGRAM_EDGE_KIND = 'diagram'

/** The canvas's types of boxes, by their faces. Groups and information boxes have the types of every canvas. */
export const BOX_KINDS = { box: 'custom', person: 'pedigree', event: 'timeline', entity: 'erd' } as const

export interface DiagramNodeData extends Record<string, unknown> {
  readonly label: string
  /** The box of the diagram that this one was made from. A copy keeps it, and with it all that no canvas shows. */
  readonly madeFrom?: DiagramNode
  readonly isGroup?: boolean
  readonly groupStyle?: LineStyle
  readonly editing?: boolean
  readonly nodeType?: string
  readonly diagramType?: string
  readonly tone?: Tone
  readonly description?: unknown
  readonly details?: unknown
  readonly gender?: unknown
  readonly affected?: unknown
  readonly deceased?: unknown
  readonly proband?: unknown
  readonly birthYear?: unknown
  readonly deathYear?: unknown
  readonly generation?: unknown
  readonly color?: string
  readonly icon?: string
  readonly shape?: string
  readonly borderStyle?: string
  readonly textAlign?: string
  readonly attributes?: unknown
  readonly hasExplicitWidth?: boolean
  /** The following are read by the faces of notes and frames. */
  readonly spec_type?: string
  readonly text?: string
  readonly title?: string
}

export interface DiagramEdgeData extends Record<string, unknown> {
  readonly madeFrom?: DiagramEdge
  readonly lineStyle?: LineStyle
  readonly color?: string
  readonly strokeWidth?: number
  readonly marker?: EdgeMarker
  readonly hideArrows?: boolean
  readonly arrow?: boolean
  /** The line's shape. */
  readonly edgeType?: string
  readonly relationship?: unknown
  readonly tone?: Tone
  readonly showLabel?: boolean
  /** No branch hangs from it. */
  readonly across?: boolean
}

/** The shape of an org chart's lines, which nobody chooses. */
export const REPORTING_LINE = 'reporting'

export type DiagramFlowNode = Node<DiagramNodeData>
export type DiagramFlowEdge = Edge<DiagramEdgeData>

/** Of a couple, whose line leads nowhere. */
export const isCouple = (relationship: unknown): boolean => relationship === 'marriage' || relationship === 'divorced'

const DEFAULT_STROKE_WIDTH = 2
/** A text can ask for anything, and a line as wide as the page would hide the diagram. */
const WIDEST_STROKE = 24

export const strokeWidthOf = (width: unknown): number =>
  typeof width === 'number' && Number.isFinite(width) && width > 0
    ? Math.min(width, WIDEST_STROKE)
    : DEFAULT_STROKE_WIDTH

/** At which ends the line has a head, before it is known which lines share one. */
export const markerOf = ({
  marker,
  arrow,
  relationship,
}: Partial<Pick<DiagramEdge, 'marker' | 'arrow' | 'relationship'>>): EdgeMarker =>
  marker ?? (arrow === false || isCouple(relationship) ? 'none' : 'end')
