/*
 * Lays out groups one by one, the deepest first, and keeps the outcome of each in a shared map
 * that the next round reads. Each round frees a group's direct members, hands them with all they
 * hold to the top-level arrangement, and turns the resulting places into ones relative to the
 * group. The group's own position is left alone; just its size changes.
 */
import type { Box, GraphEdge, GraphNode, Size } from '../graph'
import { boundsOf } from '../measures'
import { isGroupNode, isInfoFrame, nodeSize } from '../node-facts'
import { arrangeTopLevel, type TopLevelOptions } from './arrange-top-level'
import { Nesting } from './top-level'

const PADDING = 28
const HEADER = 36
const LEAST_SIZE: Size = { width: 220, height: 140 }

/** The group that just holds these boxes; nothing for none. */
export function groupBoxAround(members: readonly Box[]): Box | undefined {
  if (members.length === 0) return undefined
  // A single member of 100 by 50 at 0, 0 gives a box at -28, -64. Its width would be 156 and is
  // raised to 220; its height is 50 + 56 + 36 = 142.
  const { x, y, width, height } = boundsOf(members)
  return {
    x: x - PADDING,
    y: y - PADDING - HEADER,
    width: Math.max(LEAST_SIZE.width, Math.ceil(width) + 2 * PADDING),
    height: Math.max(LEAST_SIZE.height, Math.ceil(height) + 2 * PADDING + HEADER),
  }
}

interface MemberOptions<Edge extends GraphEdge> extends Pick<TopLevelOptions<Edge>, 'ports' | 'signal'> {
  /** Frames are arranged like groups. */
  readonly infoFrames?: boolean
}

/**
 * Arranges what lies in each group, from the inside out, and gives the group the size that this takes. A group with fewer
 * than two members, or with hidden ones, stays as it is.
 */
export async function arrangeGroupMembers<Node extends GraphNode, Edge extends GraphEdge>(
  nodes: readonly Node[],
  edges: readonly Edge[],
  { ports, infoFrames = false, signal }: MemberOptions<Edge> = {},
): Promise<readonly Node[]> {
  const nesting = new Nesting(nodes)
  const inside = new Map<string, string[]>()
  for (const { id } of nodes) {
    for (const group of nesting.groupsAround(id)) {
      const listed = inside.get(group)
      if (listed) listed.push(id)
      else inside.set(group, [id])
    }
  }
  // An outer group needs the final sizes of the groups in it, so the depth has to fall along this
  // list.
  const groups = nodes
    .filter((node) => inside.has(node.id) && (isGroupNode(node) || (infoFrames && isInfoFrame(node))))
    .map(({ id }) => ({ id, depth: nesting.groupsAround(id).length }))
    .toSorted((one, other) => other.depth - one.depth)

  const current = new Map(nodes.map((node) => [node.id, node]))
  for (const { id: group } of groups) {
    const within = (inside.get(group) ?? []).flatMap((id) => current.get(id) ?? [])
    const members = within.filter(({ id }) => nesting.parentOf(id) === group)
    if (members.length < 2 || members.some(({ hidden }) => hidden)) continue
    const ids = new Set(within.map(({ id }) => id))
    // Without a parent the direct members count as top-level boxes. Those deeper down keep theirs,
    // so that lines to them still count for the inner group around them.
    const freed = within.map((node) => (nesting.parentOf(node.id) === group ? { ...node, parentId: undefined } : node))
    const inner = edges.filter(({ source, target }) => ids.has(source) && ids.has(target))
    const arranged = await arrangeTopLevel(freed, inner, { preset: 'flow-down', ports, fold: false, signal })
    const memberIds = new Set(members.map(({ id }) => id))
    const placed = arranged.filter(({ id }) => memberIds.has(id))
    const box = groupBoxAround(placed.map((node) => ({ ...node.position, ...nodeSize(node) })))
    const around = current.get(group)
    if (!box || !around) continue
    for (const { id, position } of placed) {
      // Taken from the map and not from the arranged copy, which has lost its parent.
      const member = current.get(id)
      if (member) current.set(id, { ...member, position: { x: position.x - box.x, y: position.y - box.y } })
    }
    const size = { width: box.width, height: box.height }
    current.set(group, { ...around, ...size, measured: size })
  }
  const changed = nodes.map((node) => current.get(node.id) ?? node)
  // The same array comes back when no group was arranged, so callers can compare by identity.
  return changed.every((node, index) => node === nodes[index]) ? nodes : changed
}
