/*
 * Reads a diagram out of text in three steps: find the JSON, check its shape, and hand it to
 * normalizeDiagramSpec for the defaults. The checks here throw only when there is no diagram or
 * its lists are no lists. A single field with a value that can't be used is dropped instead, so
 * that the default takes its place. Fields of the diagram, its boxes and its lines that aren't
 * named in the checks are not carried over.
 */
import { summarizeError } from '@quendal/kit/net-errors'
import { parseJson } from '@quendal/kit/parse-json'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { findCodeRanges, splitFencedCode } from '@quendal/rich-content/code-ranges'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'
import { CANVAS_BACKGROUNDS, type DiagramSpec, EDGE_MARKERS, LINE_STYLES, NODE_SHAPES } from './diagram-spec'
import { normalizeDiagramSpec } from './normalize'
import { edgeEndpoints, idText, isOneOf, nodeDescription, nodeText } from './source-elements'

const among = <Word extends string>(value: unknown, words: readonly Word[]): Word | undefined =>
  isOneOf(value, words) ? value : undefined

const text = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined)
/**
 * Digits written as text, such as "12", aren't converted; they count as not said.
 */
const number = (value: unknown) => (isFiniteNumber(value) ? value : undefined)

/** The diagram that a text holds, as models write it: JSON, often within a fence, with prose around it. */
export function parseDiagramSpec(source: string): DiagramSpec {
  try {
    return normalizeDiagramSpec(checkedDiagram(readJson(source.trim())))
  } catch (error) {
    // Whatever went wrong reaches the caller as one kind of message, with the first error kept as
    // its cause.
    throw new Error(`Failed to parse diagram JSON: ${summarizeError(error, 'Unknown error')}`, { cause: error })
  }
}

/** Text that is JSON as a whole is read so: a label may itself hold a fence. */
function readJson(source: string): unknown {
  // Without a fence the source itself is tried, so that broken JSON still gets its chance to be
  // mended.
  const json = parseJson(source) === undefined ? (fencedText(source) ?? source) : source
  // What can't be mended either says where it is broken.
  return parseWrittenJson(json) ?? JSON.parse(json)
}

function fencedText(source: string): string | undefined {
  // Only the first fence is read; a diagram in a second one isn't found.
  const fence = findCodeRanges(source).find(({ kind }) => kind === 'fence')
  if (fence) return splitFencedCode(source.slice(fence.start, fence.end))?.body
  // On one line, markdown takes it for a code span.
  return /```(?:json)?(.*?)```/s.exec(source)?.[1]
}

/** The diagram in a value, which may be wrapped as `{diagram: …}`. */
export function diagramIn(value: unknown): unknown {
  return (isRecord(value) && value.diagram) || value
}

function checkedDiagram(value: unknown) {
  const diagram = diagramIn(value)
  if (!diagram) throw new Error('No diagram data found in JSON')
  if (!isRecord(diagram) || !Array.isArray(diagram.nodes)) throw new Error('Missing required field: nodes array')
  // Missing edges are an empty list, but any other value that is no list is an error.
  const edges = diagram.edges ?? []
  if (!Array.isArray(edges)) throw new Error('The edges are no list')
  const hints = diagram.renderHints
  return {
    title: text(diagram.title) ?? 'Diagram',
    description: diagram.description,
    type: diagram.type,
    nodes: diagram.nodes.map(checkedNode),
    edges: edges.map(checkedEdge),
    layout: diagram.layout,
    ...(isRecord(hints) && { renderHints: checkedHints(hints) }),
  }
}

/** Nothing for what can't be a box. What is outside its list of words counts as not said. */
function checkedNode(source: unknown): unknown {
  // The gap stays in the list as undefined. normalizeDiagramSpec then leaves it out and counts it
  // as skipped, and the boxes after it keep their index.
  if (!isRecord(source)) return undefined
  const id = idText(source.id)
  // The id goes in as text, so that a box with nothing but the id 7 is called "7".
  const label = nodeText({ ...source, id })
  if (!label) return undefined
  return withoutUndefined({
    id,
    label,
    type: source.type,
    nodeType: source.nodeType,
    description: nodeDescription(source),
    details: source.details,
    position: source.position,
    isGroup: source.isGroup === true || undefined,
    parentId: text(idText(source.parentId)),
    width: number(source.width),
    height: number(source.height),
    groupStyle: among(source.groupStyle, LINE_STYLES),
    gender: source.gender,
    affected: source.affected,
    deceased: source.deceased,
    proband: source.proband,
    birthYear: source.birthYear,
    deathYear: source.deathYear,
    generation: source.generation,
    metadata: source.metadata,
    color: text(source.color),
    icon: source.icon,
    shape: among(source.shape, NODE_SHAPES),
    borderStyle: among(source.borderStyle, LINE_STYLES),
    textAlign: among(source.textAlign, ['left', 'center']),
  })
}

/**
 * A line without ends isn't refused here; completeEdge drops and counts it. A strokeWidth of 0
 * counts as not said and becomes 2 there.
 */
function checkedEdge(source: unknown): unknown {
  if (!isRecord(source)) return undefined
  return withoutUndefined({
    id: source.id,
    ...edgeEndpoints(source),
    label: source.label,
    type: text(source.type),
    color: text(source.color),
    dashed: source.dashed,
    lineStyle: among(source.lineStyle, LINE_STYLES),
    strokeWidth: number(source.strokeWidth) || undefined,
    relationship: source.relationship,
    arrow: source.arrow,
    marker: among(source.marker, EDGE_MARKERS),
    animated: source.animated,
  })
}

function checkedHints(hints: Readonly<Record<string, unknown>>) {
  // The key has to go, not just its value: an undefined background would be spread over the
  // default one and hide it.
  const { background, ...others } = hints
  return isOneOf(background, CANVAS_BACKGROUNDS) ? hints : others
}
