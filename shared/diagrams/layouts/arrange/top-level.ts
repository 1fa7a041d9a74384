import { soundParents } from '@quendal/rich-content/figures/diagram-spec'
import type { EngineEdge } from '../engine/run'
import type { Box, GraphEdge, GraphNode, SizedNode } from '../graph'
import { nodeSize } from '../node-facts'

/** How far below the top of its boxes a line leaves and arrives. */
interface HandleOffsets {
  readonly source?: number | undefined
  readonly target?: number | undefined
}

export type PortsOf<Edge extends GraphEdge = GraphEdge> = (edge: Edge) => HandleOffsets | undefined

/** Where groups lie in groups. */
export class Nesting {
  readonly #parents: ReadonlyMap<string, string>

  constructor(nodes: readonly GraphNode[]) {
    this.#parents = soundParents(nodes)
  }

  parentOf(id: string): string | undefined {
    return this.#parents.get(id)
  }

  /** The groups around the box, from the inside out. */
  groupsAround(id: string): readonly string[] {
    const groups: string[] = []
    for (let at = this.#parents.get(id); at !== undefined; at = this.#parents.get(at)) groups.push(at)
    return groups
  }

  /** The outermost group around the box, or the box itself. */
  topOf(id: string): string {
    return this.groupsAround(id).at(-1) ?? id
  }
}

/** What is arranged together: boxes that lie in no group, and the lines between them or between what lies in them. */
export interface TopLevel {
  readonly nodes: readonly SizedNode[]
  readonly edges: readonly EngineEdge[]
  /** Where the arranged boxes stand now. */
  readonly places: readonly Box[]
  /** The boxes beside them that stay where they are. */
  readonly others: readonly Box[]
  /** Whether anything lies in a group. */
  readonly hasGroups: boolean
}

interface TopLevelOptions<Edge extends GraphEdge> {
  readonly subset?: ReadonlySet<string> | undefined
  readonly ports?: PortsOf<Edge> | undefined
}

export function topLevelOf<Edge extends GraphEdge>(
  nodes: readonly GraphNode[],
  edges: readonly Edge[],
  { subset, ports }: TopLevelOptions<Edge>,
): TopLevel {
  const nesting = new Nesting(nodes)
  const tops = new Map(nodes.map(({ id }) => [id, nesting.topOf(id)]))
  const outside = nodes.filter(({ id }) => tops.get(id) === id)
  // Choosing what lies in a group arranges the group.
  const chosen = new Set(subset ? [...subset].map((id) => tops.get(id)) : tops.values())
  const arranged = outside.filter(({ id }) => chosen.has(id))
  const ids = new Set(arranged.map(({ id }) => id))

  const lifted = new Map<string, EngineEdge>()
  for (const edge of edges) {
    const source = tops.get(edge.source)
    const target = tops.get(edge.target)
    if (source === undefined || target === undefined || source === target) continue
    if (!ids.has(source) || !ids.has(target)) continue
    const isDirect = source === edge.source && target === edge.target
    const offsets = (isDirect && ports?.(edge)) || {}
    const key = JSON.stringify([source, target, offsets.source, offsets.target])
    lifted.set(key, { source, target, sourceOffset: offsets.source, targetOffset: offsets.target })
  }
  const boxOf = (node: GraphNode) => ({ x: node.position.x, y: node.position.y, ...nodeSize(node) })
  return {
    nodes: arranged.map((node) => ({ id: node.id, ...nodeSize(node) })),
    edges: [...lifted.values()],
    places: arranged.map(boxOf),
    others: outside.filter(({ id }) => !ids.has(id)).map(boxOf),
    hasGroups: outside.length < nodes.length,
  }
}
