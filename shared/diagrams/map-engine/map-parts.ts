// What a map consists of. Each type of map keeps its boxes and lines in lists of its own.
import { ownValue } from '@quendal/kit/own-value'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'

/**
 * A spec as it was written, in which no field has been checked.
 */
type Source = Readonly<Record<string, unknown>>

export interface MapNode {
  readonly id: string
  readonly label: string
  readonly nodeType?: string
  readonly icon?: string
  readonly color?: string
  readonly description?: string
  readonly details?: string
}

export interface MapLink {
  readonly id: string
  readonly source: string
  readonly target: string
  readonly label?: string
  /**
   * Left out where a line is solid, never false.
   */
  readonly dashed?: true
}

export interface MapParts {
  readonly nodes: readonly MapNode[]
  readonly links: readonly MapLink[]
  /** As diagrams call it. */
  readonly diagramType: string
  readonly direction: 'LR' | 'TB'
  /** The boxes that should stand in one straight line. */
  readonly mainPath?: readonly string[]
}

/**
 * Ids are trimmed wherever they are read, so that a line to "b" finds a box written as " b ".
 */
const textIn = (source: unknown, field: string) => textFieldOf(source, field).trim()
/**
 * Turns blank text into undefined, so that `??` can go on to the next field.
 */
const filledIn = (source: unknown, field: string) => textIn(source, field) || undefined

const ARCHITECTURE_NODE_TYPES = {
  frontend: 'user',
  backend: 'compute',
  database: 'storage',
  cloud: 'system',
  security: 'gateway',
  messagebus: 'event',
  external: 'api',
}

const LIFECYCLE_NODE_TYPES = {
  start: 'start',
  active: 'process',
  waiting: 'event',
  decision: 'decision',
  success: 'end',
  failure: 'end',
}

/**
 * Both outcomes are of the node type "end", so only icon and colour tell them apart.
 */
const LIFECYCLE_FACES = {
  success: { icon: 'circle-check', color: 'green' },
  failure: { icon: 'circle-x', color: 'red' },
}

/** The columns of a table, or the fields and methods of a class, each on a line. */
function memberLines(node: Source, ...lists: readonly ('attributes' | 'methods')[]): string | undefined {
  // A member written as text is kept as it stands, and one without a name is left out. A method
  // with the name "save", the parameters "force" and the return "boolean" becomes "save(force):
  // boolean"; without a type the colon goes as well.
  const lines = lists.flatMap((list) => {
    const members = node[list]
    return (Array.isArray(members) ? members : []).flatMap((member) => {
      if (typeof member === 'string') return [member]
      const name = textIn(member, 'name')
      if (!name) return []
      const call = list === 'methods' ? `(${textIn(member, 'parameters')})` : ''
      const type = textIn(member, 'type') || textIn(member, 'returns')
      return [`${name}${call}${type && `: ${type}`}`]
    })
  })
  return lines.join('\n') || undefined
}

/**
 * Tells how the spec of one type is read: which lists hold its boxes and lines, and how their
 * fields become a face, a label or a dash.
 */
interface Reading {
  readonly nodes: string
  /** Nothing where each box names the one that it hangs from. */
  readonly links?: string
  readonly diagramType: string
  readonly direction: 'LR' | 'TB' | ((spec: Source) => 'LR' | 'TB')
  face?(node: Source): Partial<MapNode>
  linkLabel?(link: Source): string | undefined
  isDashed?(link: Source): boolean
}

const architectureFace = (node: Source) => ({ nodeType: ownValue(ARCHITECTURE_NODE_TYPES, textIn(node, 'type')) })

/**
 * The keys are the accepted types, and STRUCTURED_MAP_TYPES follows from them, so a type added
 * here is also offered for editing.
 */
const STRUCTURED_MAPS = {
  workflow: {
    nodes: 'nodes',
    links: 'edges',
    diagramType: 'process',
    direction: 'LR',
    face: architectureFace,
    isDashed: (link) => ['async', 'return', 'error'].includes(textIn(link, 'role')),
  },
  architecture: {
    nodes: 'components',
    links: 'connections',
    diagramType: 'system',
    direction: 'LR',
    face: architectureFace,
  },
  dataflow: { nodes: 'nodes', links: 'flows', diagramType: 'process', direction: 'LR', face: architectureFace },
  lifecycle: {
    nodes: 'states',
    links: 'transitions',
    diagramType: 'process',
    direction: 'LR',
    face(node) {
      const type = textIn(node, 'type')
      // Spreading undefined adds nothing, so states other than success and failure get neither
      // icon nor colour.
      return { nodeType: ownValue(LIFECYCLE_NODE_TYPES, type), ...ownValue(LIFECYCLE_FACES, type) }
    },
  },
  tree: {
    nodes: 'nodes',
    diagramType: 'orgchart',
    direction: ({ layout }) => (textIn(layout, 'direction') === 'right' ? 'LR' : 'TB'),
  },
  erd: {
    nodes: 'entities',
    links: 'relationships',
    diagramType: 'network',
    direction: 'TB',
    face: (node) => ({ nodeType: 'entity', details: memberLines(node, 'attributes') }),
    linkLabel: (link) =>
      textIn(link, 'label') || `${textIn(link, 'fromCardinality')} to ${textIn(link, 'toCardinality')}`.trim(),
    // Only a written false makes the line dashed; a missing field leaves it solid.
    isDashed: (link) => link.identifying === false,
  },
  class: {
    nodes: 'types',
    links: 'relationships',
    diagramType: 'network',
    direction: 'TB',
    face: (node) => ({
      nodeType: textIn(node, 'kind') === 'interface' ? 'api' : 'entity',
      details: memberLines(node, 'attributes', 'methods'),
    }),
    linkLabel: (link) => textIn(link, 'label') || textIn(link, 'kind'),
    isDashed: (link) => ['realization', 'dependency'].includes(textIn(link, 'kind')),
  },
} as const satisfies Readonly<Record<string, Reading>>

/** These can be shown as diagrams that people arrange and edit. */
export const STRUCTURED_MAP_TYPES: readonly string[] = Object.keys(STRUCTURED_MAPS)

/**
 * Anything but a list counts as empty, and entries that are no records are skipped.
 */
const recordsIn = (list: unknown): readonly Source[] => (Array.isArray(list) ? list.filter(isRecord) : [])

function nodesIn(list: unknown, face: Reading['face']): readonly MapNode[] {
  const nodes = new Map<string, MapNode>()
  for (const source of recordsIn(list)) {
    const id = textIn(source, 'id')
    // The first box with an id wins, because links, tones and places are looked up by id.
    if (!id || nodes.has(id)) continue
    const description = filledIn(source, 'sublabel') ?? filledIn(source, 'tag')
    // Undefined fields are removed, so that a box has only the fields that were filled in.
    const entries = Object.entries({ description, ...face?.(source) }).filter(([, value]) => value !== undefined)
    nodes.set(id, { id, label: textIn(source, 'label') || id, ...Object.fromEntries(entries) })
  }
  return [...nodes.values()]
}

function linksIn(list: unknown, nodes: readonly MapNode[], { linkLabel, isDashed }: Partial<Reading>) {
  const ids = new Set(nodes.map(({ id }) => id))
  // The index counts lines before any is dropped. It keeps two lines between the same boxes apart
  // when they have no ids of their own.
  return recordsIn(list).flatMap((link, index): MapLink[] => {
    const source = textIn(link, 'from')
    const target = textIn(link, 'to')
    // Later steps can rely on both ends being boxes of this map. Lines lost here are reported by
    // validate, which reads the spec again.
    if (!ids.has(source) || !ids.has(target)) return []
    const label = linkLabel ? linkLabel(link) : filledIn(link, 'label')
    return [
      {
        id: textIn(link, 'id') || `e${index}_${source}_${target}`,
        source,
        target,
        ...(label && { label }),
        ...(isDashed?.(link) && { dashed: true }),
      },
    ]
  })
}

/**
 * Brings parents into the shape of written lines, so that linksIn trims and checks them in the
 * same way. A box without a parent adds no line and isn't counted: in a tree where "b" hangs from
 * "a", the first link is e0_a_b.
 */
const parentLinks = (list: unknown) =>
  recordsIn(list).flatMap((node) => {
    const from = textIn(node, 'parent')
    return from ? [{ from, to: node.id }] : []
  })

function mainPathIn(spec: Source, nodes: readonly MapNode[]): readonly string[] | undefined {
  const ids = new Set(nodes.map(({ id }) => id))
  // Unknown ids and values that are no text fall out, and the rest close up in their order.
  const path = (Array.isArray(spec.mainPath) ? spec.mainPath : [])
    .map((id) => (typeof id === 'string' ? id.trim() : ''))
    .filter((id) => ids.has(id))
  return path.length >= 2 ? path : undefined
}

/** The parts of a map that keeps them in plain lists. Nothing for one of another type, or without boxes. */
export function structuredMapParts(type: string, spec: Source): MapParts | undefined {
  // The type is free text, so only own keys count. The wider annotation lets the optional members
  // be read for every type.
  const reading: Reading | undefined = ownValue(STRUCTURED_MAPS, type)
  if (!reading) return undefined
  const list = spec[reading.nodes]
  const nodes = nodesIn(list, reading.face)
  if (nodes.length === 0) return undefined
  const { diagramType, direction } = reading
  // Other types may carry a mainPath too, but it is ignored.
  const mainPath = type === 'lifecycle' ? mainPathIn(spec, nodes) : undefined
  return {
    nodes,
    links: linksIn(reading.links ? spec[reading.links] : parentLinks(list), nodes, reading),
    diagramType,
    direction: typeof direction === 'function' ? direction(spec) : direction,
    ...(mainPath && { mainPath }),
  }
}

/** The parts of any map: its first list with ids holds the boxes, and the first that leads from one to another the lines. */
export function mapParts(type: string, spec: Source): MapParts | undefined {
  // A known type whose own list has no boxes also goes on to the general reading below.
  const structured = structuredMapParts(type, spec)
  if (structured) return structured
  const lists = Object.values(spec).filter(Array.isArray)
  // An entry that has a "from" is taken for a line, even with an id, so a list of lines that comes
  // first isn't mistaken for the boxes.
  const boxes = lists.find((list) => recordsIn(list).some((entry) => textIn(entry, 'id') && !textIn(entry, 'from')))
  const nodes = nodesIn(boxes, undefined)
  if (nodes.length === 0) return undefined
  const lines = lists.find((list) => recordsIn(list).some((entry) => textIn(entry, 'from') && textIn(entry, 'to')))
  // Without a list of lines, the boxes are joined by the parents that they name.
  return { nodes, links: linksIn(lines ?? parentLinks(boxes), nodes, {}), diagramType: 'flowchart', direction: 'LR' }
}
