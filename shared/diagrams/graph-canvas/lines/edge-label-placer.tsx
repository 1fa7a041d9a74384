/*
 * Keeps the places of line labels up to date while the canvas changes. Changes to boxes, reported
 * labels or the zoom ask for a new round in the next animation frame. A round takes the labels
 * from the layout and the boxes from React Flow's store, lets `placeEdgeLabels` find room, and
 * hands the result back to the layout, which tells the labels.
 */
import type { Box } from '@quendal/diagrams/layouts/graph'
import { isGroupNode, isInfoFrame } from '@quendal/diagrams/layouts/node-facts'
import { type InternalNode, useReactFlowStoreApi } from '@xyflow/react'
import { useEffect } from 'react'
import { useSteppedZoom } from '../canvas/stepped-zoom'
import type { EdgeLabelLayout } from './edge-label-layout'
import type { EdgeLabelOptions } from './edge-label-options'
import { labelSize } from './label-size'
import { placeEdgeLabels } from './place-edge-labels'

/**
 * The side of the dot that `EdgeLabel` draws with `size-3`; the two must change together.
 */
const DOT = 12

/** Finds places for all labels, whenever boxes, lines or the zoom have changed. It draws nothing. */
export function EdgeLabelPlacer({
  layout,
  options = {},
}: {
  readonly layout: EdgeLabelLayout
  readonly options?: EdgeLabelOptions | undefined
}) {
  const zoom = useSteppedZoom()
  const { nodesStore } = useReactFlowStoreApi()
  const { scale, foldAll, obstaclesOf } = options
  // The functions in `options` are dependencies, so callers should keep them stable, or each
  // render subscribes anew.
  useEffect(() => {
    const place = () => {
      const factor = scale?.(zoom) ?? 1
      const labels = [...layout.reported].map(([id, { path, label }]) => {
        const { width, height } = labelSize(label)
        return { id, path, width: width * factor, height: height * factor, dot: DOT * factor }
      })
      const obstacles = [...nodesStore.getState().nodeLookup.values()].flatMap((node) => {
        const box = obstacleBox(node)
        return box ? (obstaclesOf?.(node.internals.userNode, box, zoom) ?? [box]) : []
      })
      const placed = placeEdgeLabels(labels, obstacles, { foldAll: foldAll?.(zoom) ?? false })
      layout.setPlaced(placed, new Map(labels.map(({ id, width, height }) => [id, { width, height }])))
    }
    let frame = 0
    const placeSoon = () => {
      // Many changes within one frame end in a single round, which reads the latest state.
      cancelAnimationFrame(frame)
      if (layout.reported.size > 0) frame = requestAnimationFrame(place)
      else if (layout.placed.size > 0) layout.setPlaced(new Map(), new Map())
    }
    // Subscriptions tell only of later changes, so the first round is asked for here.
    placeSoon()
    const stops = [nodesStore.subscribe(placeSoon), layout.reports.subscribe(placeSoon)]
    return () => {
      cancelAnimationFrame(frame)
      for (const stop of stops) stop()
    }
  }, [layout, nodesStore, zoom, scale, foldAll, obstaclesOf])
  return null
}

/** The room that a box takes. What contains others hides no label. */
function obstacleBox(node: InternalNode): Box | undefined {
  if (node.hidden || isGroupNode(node) || isInfoFrame(node)) return undefined
  const width = node.measured.width ?? node.width ?? node.initialWidth
  const height = node.measured.height ?? node.height ?? node.initialHeight
  // A box without a size yet blocks nothing. The absolute position is needed because a child's own
  // position is relative to its parent.
  return width && height ? { ...node.internals.positionAbsolute, width, height } : undefined
}
