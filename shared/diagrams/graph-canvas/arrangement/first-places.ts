import { placeInLayers } from '@quendal/diagrams/layouts/engine/layers-without-engine'
import type { Positions } from '@quendal/diagrams/layouts/graph'
import { arrangementPreset } from '@quendal/diagrams/layouts/presets'
import type { Edge, Node } from '@xyflow/react'
import type { Sizing } from './sizes'

/**
 * Places for boxes that all stand in one, until they are arranged: a layout can take seconds, or fail. Nothing for boxes
 * that have places of their own.
 */
export function firstPlaces(
  nodes: readonly Node[],
  edges: readonly Edge[],
  arrangement: string,
  { sizeOf }: Sizing,
): Positions | undefined {
  const outside = nodes.filter(({ parentId, hidden }) => !parentId && !hidden)
  const [first] = outside
  const isHeap = outside.every(({ position }) => {
    return position.x === first?.position.x && position.y === first.position.y
  })
  if (outside.length < 2 || !isHeap) return undefined
  const sized = outside.map((node) => ({ id: node.id, ...sizeOf(node) }))
  return placeInLayers(sized, edges, arrangementPreset(arrangement).options)
}
