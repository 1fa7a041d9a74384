import type { Point, Size } from '@quendal/diagrams/layouts/graph'
import { isPoint } from '@quendal/rich-content/figures/diagram-spec'
import type { Node } from '@xyflow/react'

/** Where a box stands, and how large it is. What is missing is as the box itself says. */
export interface Placing {
  readonly position?: Point
  readonly size?: Size
  /** As the canvas has measured it. Hosts that keep no boxes of their own would lose it, and the box its lines. */
  readonly measured?: Size
}

interface Placed extends Placing {
  readonly node: Node
}

const isSamePoint = (one: Point | undefined, other: Point | undefined) => one?.x === other?.x && one?.y === other?.y
const isSameSize = (one: Size | undefined, other: Size | undefined) =>
  one?.width === other?.width && one?.height === other?.height

const ORIGIN: Point = { x: 0, y: 0 }

/** A host may hand in what it was given, and the canvas fails on a place that is none. Such a box has not said any. */
export const withSoundPlaces = (nodes: readonly Node[]): readonly Node[] =>
  nodes.every(({ position }) => isPoint(position))
    ? nodes
    : nodes.map((node) => (isPoint(node.position) ? node : { ...node, position: ORIGIN }))

/**
 * Puts boxes in their places. One that has not moved stays the same object, and so isn't drawn again; where none has
 * moved, the list stays the same too.
 */
export function createPlacer(): (nodes: readonly Node[], placingOf: (node: Node) => Placing) => readonly Node[] {
  const placed = new WeakMap<Node, Placed>()
  let last: readonly Node[] = []
  const place = (node: Node, { position = node.position, size, measured }: Placing): Node => {
    const known = placed.get(node)
    if (
      known &&
      isSamePoint(known.position, position) &&
      isSameSize(known.size, size) &&
      isSameSize(known.measured, measured)
    ) {
      return known.node
    }
    const isUnchanged = isSamePoint(node.position, position) && !size && (node.measured || !measured)
    const result = isUnchanged ? node : { ...node, position, ...size, measured: node.measured ?? measured }
    placed.set(node, { position, size, measured, node: result })
    return result
  }
  return (nodes, placingOf) => {
    const next = nodes.map((node) => place(node, placingOf(node)))
    if (next.length !== last.length || next.some((node, at) => node !== last[at])) last = next
    return last
  }
}
