import { placeInLayers } from '@quendal/diagrams/layouts/engine/layers-without-engine'
import type { Point, Positions } from '@quendal/diagrams/layouts/graph'
import { arrangementPreset } from '@quendal/diagrams/layouts/presets'
import type { Edge, Node } from '@xyflow/react'
import type { Sizing } from './sizes'

const NO_PLACES: Positions = new Map()
/** So that a new box is seen beside the one it hangs from. */
const OFFSET = 24

/**
 * Places for boxes that say none themselves, until they are arranged: a layout can take seconds, or fail. Those of a
 * graph that is new stand in layers, a new one in a graph that stands already beside the box that it hangs from.
 */
export function firstPlaces(
  nodes: readonly Node[],
  edges: readonly Edge[],
  arrangement: string,
  { sizeOf }: Sizing,
  arranged: Positions = NO_PLACES,
): Positions {
  const outside = nodes.filter(({ parentId, hidden }) => !parentId && !hidden)
  const heap = outside.filter(({ id, position }) => position.x === 0 && position.y === 0 && !arranged.has(id))
  if (heap.length === 0 || outside.length === 1) return NO_PLACES
  if (arranged.size > 0) return besideNeighbours(heap, edges, arranged)
  if (heap.length < outside.length) return NO_PLACES
  const sized = outside.map((node) => ({ id: node.id, ...sizeOf(node) }))
  return placeInLayers(sized, edges, arrangementPreset(arrangement).options)
}

function besideNeighbours(nodes: readonly Node[], edges: readonly Edge[], arranged: Positions): Positions {
  const places = new Map<string, Point>(arranged)
  const added = new Set(nodes.map(({ id }) => id))
  for (const { source, target } of edges) {
    const from = places.get(source)
    if (from && added.has(target) && !places.has(target)) places.set(target, { x: from.x + OFFSET, y: from.y + OFFSET })
  }
  return places
}
