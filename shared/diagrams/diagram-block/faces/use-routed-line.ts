import { type InternalNode, useNodesStore } from '@xyflow/react'
import { useMemo } from 'react'
import { BoxGrid } from '../../graph-canvas/lines/box-grid'
import type { Box } from '../../layouts/graph'
import { isGroupNode, isInfoFrame } from '../../layouts/node-facts'
import { type DrawnLine, edgePathFor, type LineEnds, routedLine } from './line-shape'

interface PlacedBox extends Box {
  readonly id: string
}

interface PlacedBoxes {
  readonly byId: ReadonlyMap<string, Box>
  readonly inTheWay: BoxGrid<PlacedBox>
}

/** Hundreds of lines ask after each move. */
const known = new WeakMap<object, PlacedBoxes>()

function placedBoxes(state: { readonly nodeLookup: ReadonlyMap<string, InternalNode> }): PlacedBoxes {
  const placed = known.get(state)
  if (placed) return placed
  const byId = new Map<string, Box>()
  const inTheWay = new BoxGrid<PlacedBox>([])
  for (const node of state.nodeLookup.values()) {
    const { width, height } = node.measured
    if (node.hidden || !width || !height) continue
    const box = { id: node.id, ...node.internals.positionAbsolute, width, height }
    byId.set(node.id, box)
    // Groups and frames lie around other boxes, and stand in no line's way.
    if (!isGroupNode(node) && !isInfoFrame(node)) inTheWay.add(box)
  }
  const boxes = { byId, inTheWay }
  known.set(state, boxes)
  return boxes
}

interface RoutedLine {
  readonly source: string
  readonly target: string
  readonly ends: LineEnds
  readonly shape: string | undefined
  readonly relationship: unknown
  /** Without it the line goes its plain way. */
  readonly isRouted: boolean
}

/** The way of a line among the boxes as they stand. It is drawn again only when its own way changes. */
export function useRoutedLine({ source, target, ends, shape, relationship, isRouted }: RoutedLine): DrawnLine {
  const way = useNodesStore((state) => {
    if (!isRouted) return JSON.stringify(edgePathFor(ends, shape))
    const { byId, inTheWay } = placedBoxes(state)
    const othersIn = (area: Box) => inTheWay.within(area).filter(({ id }) => id !== source && id !== target)
    const boxes = { source: byId.get(source), target: byId.get(target) }
    return JSON.stringify(routedLine({ ends, shape, relationship, ...boxes, othersIn }))
  })
  return useMemo(() => JSON.parse(way) as DrawnLine, [way])
}
