import type { Edge, Node } from '@xyflow/react'
import { seenGraph } from '../../graph-canvas/arrangement/seen-graph'
import { regroupAfterDrag } from '../../graph-canvas/canvas/live-nodes'
import type { Point } from '../../layouts/graph'
import { groupsFirst, isGroupNode, nodesById } from '../../layouts/node-facts'

interface NewGroup {
  /** Nothing for a box that lies in none any more. */
  readonly parentId: string | undefined
  readonly position: Point
}

export type NewGroups = ReadonlyMap<string, NewGroup>

/** The boxes, among those just put down, that lie in another group than before. */
export function regrouped(
  nodes: readonly Node[],
  edges: readonly Edge[],
  putDown: ReadonlySet<string>,
  folded: readonly string[],
): NewGroups {
  const before = nodesById(nodes)
  // A box that was put into a group which a fold hides would be gone.
  const seen = nodesById(seenGraph(nodes, edges, folded).nodes)
  const after = regroupAfterDrag(nodes, putDown, (node) => isGroupNode(node) && seen.has(node.id))
  return new Map(
    after.flatMap(({ id, parentId, position }) =>
      parentId === before.get(id)?.parentId ? [] : [[id, { parentId, position }] as const],
    ),
  )
}

export const intoGroups = <One extends Node>(nodes: readonly One[], groups: NewGroups): readonly One[] =>
  groups.size === 0 ? nodes : groupsFirst(nodes.map((node) => ({ ...node, ...groups.get(node.id) })))
