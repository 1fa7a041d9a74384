import type { GraphEdge, GraphNode } from '../graph'
import { arrangeTopLevel, type TopLevelOptions } from './arrange-top-level'
import { arrangeGroupMembers } from './group-members'

export interface ArrangeOptions<Edge extends GraphEdge = GraphEdge> extends TopLevelOptions<Edge> {
  /** Whether the insides of groups are arranged too. */
  readonly members?: boolean
  /** Frames are arranged like groups. */
  readonly infoFrames?: boolean
}

/** The boxes at their new places, and groups in their new sizes. What found no place comes back as it was. */
export async function arrangeGraph<Node extends GraphNode, Edge extends GraphEdge>(
  nodes: readonly Node[],
  edges: readonly Edge[],
  { members = true, infoFrames = false, ...options }: ArrangeOptions<Edge> = {},
): Promise<readonly Node[]> {
  const { subset, ports, signal } = options
  if (nodes.length === 0 || (subset && subset.size <= 1)) return nodes
  const inner = subset || !members ? nodes : await arrangeGroupMembers(nodes, edges, { ports, infoFrames, signal })
  return arrangeTopLevel(inner, edges, options)
}
