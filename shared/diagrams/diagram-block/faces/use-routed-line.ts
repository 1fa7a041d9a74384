import { type InternalNode, useNodesStore } from '@xyflow/react'
import { useMemo } from 'react'
import type { Box } from '../../layouts/graph'
import { isGroupNode, isInfoFrame } from '../../layouts/node-facts'
import { type DrawnLine, edgePathFor, type LineEnds, routedLine } from './line-shape'

interface PlacedBox {
  readonly id: string
  readonly box: Box
  /** Groups and frames lie around other boxes, and stand in no line's way. */
  readonly isOpen: boolean
}

/** Hundreds of lines ask after each move. */
const known = new WeakMap<object, ReadonlyMap<string, PlacedBox>>()

function placedBoxes(state: { readonly nodeLookup: ReadonlyMap<string, InternalNode> }) {
  const boxes =
    known.get(state) ??
    new Map(
      [...state.nodeLookup.values()].flatMap((node) => {
        const { width, height } = node.measured
        if (node.hidden || !width || !height) return []
        const box = { ...node.internals.positionAbsolute, width, height }
        return [[node.id, { id: node.id, box, isOpen: isGroupNode(node) || isInfoFrame(node) }] as const]
      }),
    )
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
    const boxes = placedBoxes(state)
    const others = [...boxes.values()].flatMap(({ id, box, isOpen }) =>
      isOpen || id === source || id === target ? [] : [box],
    )
    const boxOf = (id: string) => boxes.get(id)?.box
    return JSON.stringify(
      routedLine({ ends, shape, relationship, source: boxOf(source), target: boxOf(target), others }),
    )
  })
  return useMemo(() => JSON.parse(way) as DrawnLine, [way])
}
