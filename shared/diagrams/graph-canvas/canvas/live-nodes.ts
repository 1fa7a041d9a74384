// What a host does with its boxes when the canvas or the graph has changed.
import type { Point } from '@quendal/diagrams/layouts/graph'
import {
  absolutePosition,
  CANVAS_MANAGED_KEYS,
  groupsFirst,
  isGroupNode,
  nodeBox,
  nodesById,
  sameValue,
  withoutKeys,
} from '@quendal/diagrams/layouts/node-facts'
import type { Node } from '@xyflow/react'

/** Puts boxes that were dragged into the group they were dropped on, or out of any. */
export function regroupAfterDrag(
  nodes: readonly Node[],
  dragged: ReadonlySet<string>,
  isGroup: (node: Node) => boolean = isGroupNode,
): readonly Node[] {
  const byId = nodesById(nodes)
  const groups = nodes.filter(isGroup).map((group) => {
    return { id: group.id, ...absolutePosition(group, byId), ...nodeBox(group) }
  })
  let hasChanged = false
  const regrouped = nodes.map((node): Node => {
    if (!dragged.has(node.id) || isGroup(node)) return node
    const place = absolutePosition(node, byId)
    const { width, height } = nodeBox(node)
    const centre: Point = { x: place.x + width / 2, y: place.y + height / 2 }
    const target = groups.findLast(
      ({ x, y, ...group }) =>
        centre.x >= x && centre.x <= x + group.width && centre.y >= y && centre.y <= y + group.height,
    )
    if (target?.id === (node.parentId || undefined)) return node
    hasChanged = true
    if (target) return { ...node, parentId: target.id, position: { x: place.x - target.x, y: place.y - target.y } }
    const { parentId: _group, extent: _limit, ...free } = node
    return { ...free, position: place }
  })
  return hasChanged ? groupsFirst(regrouped) : nodes
}

/**
 * The boxes to show when the graph was made anew, perhaps while a person drags one of them. What has not changed stays
 * the same object, and isn't drawn again.
 */
export function mergeLiveNodes<One extends Node>(current: readonly One[], next: readonly One[]): readonly One[] {
  const former = nodesById(current)
  return next.map((node) => {
    const live = former.get(node.id)
    if (!live) return node
    const isResized =
      (node.width !== undefined && node.width !== live.width) ||
      (node.height !== undefined && node.height !== live.height)
    const ignored = [...CANVAS_MANAGED_KEYS, ...(live.dragging ? ['position'] : [])]
    if (!isResized && sameValue(withoutKeys(live, ...ignored), withoutKeys(node, ...ignored))) return live
    return {
      ...node,
      ...(live.dragging && { position: live.position, dragging: true }),
      ...(live.selected !== undefined && { selected: live.selected }),
      ...(live.measured && { measured: live.measured }),
      width: node.width ?? (node.style?.width === undefined ? live.width : undefined),
      height: node.height ?? (node.style?.height === undefined ? live.height : undefined),
    }
  })
}
