/*
 * Turns the boxes and lines of a canvas back into a diagram spec. Each element is laid over the
 * `madeFrom` original that it carries, so fields the canvas doesn't show survive, while what can
 * be changed there is read from the element itself. Values outside the allowed sets fall back to
 * defaults. Lines that were never drawn are added again at the end, and the whole goes through
 * normalizeDiagramSpec.
 */
import { isFiniteNumber, stringOrEmpty } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import {
  type DiagramLayout,
  type DiagramSpec,
  EDGE_MARKERS,
  isOneOf,
  LINE_STYLES,
  NODE_SHAPES,
  normalizeDiagramSpec,
} from '@quendal/rich-content/figures/diagram-spec'
import { GROUP_KIND, INFO_KIND } from '../../layouts/node-facts'
import { type DiagramFlowEdge, type DiagramFlowNode, strokeWidthOf } from './elements'

const LINE_SHAPES = ['straight', 'step', 'smoothstep'] as const

const filled = (value: unknown) => stringOrEmpty(value) || undefined

/**
 * Styles may hold lengths as text: '320px' gives 320, while 'auto' parses to NaN and counts as no
 * length.
 */
const lengthIn = (value: unknown): number | undefined => {
  const length = typeof value === 'string' ? Number.parseFloat(value) : value
  return isFiniteNumber(length) ? length : undefined
}

function nodeSource({ id, type, data, parentId, position, width, height, measured, style }: DiagramFlowNode) {
  const isGroup = type === GROUP_KIND || data.isGroup === true
  const own = data.madeFrom ?? { id, label: id }
  // A size set by resizing wins over a styled one. The measured size counts for groups only: a
  // group measured at 420 is stored as 420, but a plain box measured at 180 gets no width, so it
  // goes on fitting its words.
  const lengthOf = (resized: number | undefined, shown: number | undefined, styled: unknown) =>
    resized ?? lengthIn(styled) ?? (isGroup ? shown : undefined)
  const written = data.spec_type === 'info.frame' ? data.title : data.text
  const label = type === INFO_KIND ? written : data.label
  // Keys after `...own` win even when undefined, so a description that was emptied on the canvas
  // doesn't come back from the original.
  return withoutUndefined({
    ...own,
    id,
    label: typeof label === 'string' ? label : id,
    description: filled(data.description),
    nodeType: filled(data.nodeType),
    color: filled(data.color),
    icon: typeof data.icon === 'string' ? data.icon : undefined,
    shape: isOneOf(data.shape, NODE_SHAPES) ? data.shape : 'rounded',
    borderStyle: data.borderStyle === 'dashed' || data.borderStyle === 'dotted' ? data.borderStyle : 'solid',
    textAlign: data.textAlign === 'center' ? 'center' : 'left',
    parentId,
    width: lengthOf(width, measured?.width, style?.width),
    height: lengthOf(height, measured?.height, style?.height),
    position: { x: position.x, y: position.y },
    ...(isGroup && {
      isGroup,
      groupStyle: isOneOf(data.groupStyle, LINE_STYLES) ? data.groupStyle : undefined,
    }),
  })
}

function edgeSource({ id, source, target, label, animated, data = {} }: DiagramFlowEdge) {
  const { madeFrom, lineStyle, edgeType } = data
  const marker = isOneOf(data.marker, EDGE_MARKERS) ? data.marker : 'end'
  const style = lineStyle === 'dashed' || lineStyle === 'dotted' ? lineStyle : 'solid'
  return {
    ...madeFrom,
    id,
    source,
    target,
    label: filled(label),
    type: isOneOf(edgeType, LINE_SHAPES) ? edgeType : 'bezier',
    lineStyle: style,
    dashed: style === 'dashed',
    animated: animated === true,
    color: filled(data.color) ?? 'auto',
    strokeWidth: strokeWidthOf(data.strokeWidth),
    marker,
    arrow: marker !== 'none' && data.arrow !== false,
  }
}

/** What the canvas shows as a diagram again, with all that the diagram says beyond it. */
export function flowToDiagram(
  diagram: DiagramSpec,
  nodes: readonly DiagramFlowNode[],
  edges: readonly DiagramFlowEdge[],
  layout?: Partial<DiagramLayout>,
): DiagramSpec {
  // Lines whose boxes weren't there were never drawn, so nobody has removed them.
  const known = new Set(diagram.nodes.map(({ id }) => id))
  // `known` holds the boxes of the old diagram, not those now on the canvas. A line that went away
  // along with its box has both ends in `known`, so it isn't brought back.
  const undrawn = diagram.edges.filter(({ source, target }) => !known.has(source) || !known.has(target))
  return normalizeDiagramSpec({
    ...diagram,
    nodes: nodes.map(nodeSource),
    edges: [...edges.map(edgeSource), ...undrawn],
    layout: { ...diagram.layout, ...layout },
  })
}
