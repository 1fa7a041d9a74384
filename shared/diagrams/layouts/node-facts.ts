import { isPlainRecord } from '@quendal/kit/unknown-value'
import type { Box, GraphNode, Point, Size } from './graph'

/** The canvas's type of groups. */
export const GROUP_KIND = 'group'
/** The canvas's one type of all information boxes: notes, frames and others. */
export const INFO_KIND = 'info'
/** Where lines leave and reach a group or a frame. */
export const GROUP_HANDLES = { target: 'group-in', source: 'group-out' } as const

export const DEFAULT_NODE_SIZE: Size = { width: 240, height: 92 }
const DEFAULT_BOX_SIZE: Size = { width: 180, height: 92 }

const sizeOr = ({ measured, width, height }: GraphNode, otherwise: Size): Size => ({
  width: measured?.width ?? width ?? otherwise.width,
  height: measured?.height ?? height ?? otherwise.height,
})

/** The size that layouts count with. */
export const nodeSize = (node: GraphNode): Size => sizeOr(node, DEFAULT_NODE_SIZE)

/** The size by which a drop on the canvas is judged. */
export const nodeBox = (node: GraphNode): Size => sizeOr(node, DEFAULT_BOX_SIZE)

export const isGroupNode = ({ type }: GraphNode): boolean => type === GROUP_KIND

/** Which information box it is, such as `info.note`. */
export function specTypeOf({ data }: GraphNode): string | undefined {
  return typeof data?.spec_type === 'string' ? data.spec_type : undefined
}

const isInfoType = (type: string | undefined) => type?.startsWith(`${INFO_KIND}.`) ?? false

export const isInfoNode = (node: GraphNode): boolean =>
  node.type === INFO_KIND || isInfoType(node.type) || isInfoType(specTypeOf(node))

export const isInfoFrame = (node: GraphNode): boolean => isInfoNode(node) && specTypeOf(node) === 'info.frame'

export const nodesById = <Node extends GraphNode>(nodes: readonly Node[]): ReadonlyMap<string, Node> =>
  new Map(nodes.map((node) => [node.id, node]))

/** The box's place on the canvas, counted through all groups around it. */
export function absolutePosition(node: GraphNode, nodes: ReadonlyMap<string, GraphNode>): Point {
  let { x, y } = node.position
  const passed = new Set([node])
  for (let group = parentIn(node, nodes); group && !passed.has(group); group = parentIn(group, nodes)) {
    x += group.position.x
    y += group.position.y
    passed.add(group)
  }
  return { x, y }
}

const parentIn = ({ parentId }: GraphNode, nodes: ReadonlyMap<string, GraphNode>) =>
  parentId === undefined ? undefined : nodes.get(parentId)

export const absoluteBox = (node: GraphNode, nodes: ReadonlyMap<string, GraphNode>): Box => ({
  ...absolutePosition(node, nodes),
  ...nodeSize(node),
})

/**
 * All groups before all other boxes, and each group after the one it lies in: a canvas loses a box that comes before
 * its group. Otherwise the order stays.
 */
export function groupsFirst<Node extends GraphNode>(nodes: readonly Node[]): readonly Node[] {
  const groups = nodes.filter(isGroupNode)
  if (groups.length === 0) return nodes
  const all = nodesById(groups)
  const sorted = new Set<Node>()
  for (const group of groups) {
    const outwards = new Set<Node>()
    let at: Node | undefined = group
    while (at && !sorted.has(at) && !outwards.has(at)) {
      outwards.add(at)
      at = at.parentId === undefined ? undefined : all.get(at.parentId)
    }
    for (const around of [...outwards].reverse()) sorted.add(around)
  }
  return [...sorted, ...nodes.filter((node) => !isGroupNode(node))]
}

/** What the canvas itself writes into a box. It says nothing of the graph. */
export const CANVAS_MANAGED_KEYS = [
  'selected',
  'dragging',
  'measured',
  'width',
  'height',
  'resizing',
  'positionAbsolute',
  'internals',
] as const

/** A copy without these keys, and without those that hold no value. */
export function withoutKeys(record: object, ...keys: readonly string[]): Record<string, unknown> {
  return Object.fromEntries(Object.entries(record).filter(([key, value]) => value !== undefined && !keys.includes(key)))
}

/** Whether two plain values are equal in all they hold. A key without a value counts as no key. */
export function sameValue(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((item, at) => sameValue(item, other[at]))
  }
  if (!isPlainRecord(one) || !isPlainRecord(other)) return false
  const [members, others] = [withoutKeys(one), withoutKeys(other)]
  const keys = Object.keys(members)
  return (
    keys.length === Object.keys(others).length &&
    keys.every((key) => Object.hasOwn(others, key) && sameValue(members[key], others[key]))
  )
}

/** The next boxes, with the former object of each that has not changed, so that the canvas draws none of those again. */
export function mergeCanvasNodes<Node extends GraphNode & { readonly selected?: boolean }>(
  previous: readonly Node[],
  next: readonly Node[],
): readonly Node[] {
  const former = nodesById(previous)
  return next.map((node) => {
    const before = former.get(node.id)
    if (!before) return node
    if (sameValue(withoutKeys(before, 'selected'), withoutKeys(node, 'selected'))) return before
    return before.selected === undefined ? node : { ...node, selected: before.selected }
  })
}
