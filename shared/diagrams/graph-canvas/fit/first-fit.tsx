/*
 * Sets the view of a graph that opens, through two components that draw nothing themselves. One
 * fits the graph and may then zoom in to its first row; the other keeps the view it finds unless
 * no visible box shows in it. Both wait until the boxes are measured, since the sums need their
 * sizes, and both fit without animation.
 */
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { boundsOf } from '@quendal/diagrams/layouts/measures'
import { useNodesInitialized, useOptionsStore, useReactFlow, useReactFlowStoreApi } from '@xyflow/react'
import { useEffect, useRef } from 'react'
import { isFrameLike } from '../canvas/drawn'
import { afterTwoFrames } from '../view/use-measured-frame'
import { chromeInsets } from './chrome-reading'
import { firstRowViewport } from './first-row'
import type { FitOptions } from './fit-options'
import { useChromeResizeWatch } from './use-chrome-resize-watch'
import { internalBox, useGraphFit } from './use-graph-fit'

interface FitProps {
  readonly options?: FitOptions | undefined
}

const SAME_ZOOM = 0.005

/** Fits a graph that opens, once its boxes are measured, and again while its tools still grow. */
export function FirstFitLayer({ options }: FitProps) {
  const isMeasured = useNodesInitialized()
  const canvas = useOptionsStore(({ domNode }) => domNode)
  const fitGraph = useGraphFit()
  const showFirstRow = useFirstRowZoom()
  const isFitted = useRef(false)
  // The order matters: the first row is judged by the zoom that the fit has left, so the fit must
  // be done before. The duration comes last to outweigh one in the options.
  const latest = useLatestRef(async () => {
    await fitGraph({ ...options, duration: 0 })
    showFirstRow(options)
  })
  useEffect(() => {
    if (!isMeasured || isFitted.current) return
    return afterTwoFrames(() => {
      // Set only when the frames have passed. If the effect is cleaned up earlier, its next run
      // can still make the first fit.
      isFitted.current = true
      latest.current()
    })
  }, [isMeasured, latest])
  useChromeResizeWatch(canvas, () => {
    // Before the first fit there is nothing to repeat.
    if (isFitted.current) latest.current()
  })
  return null
}

/** Zooms in to the first row of a graph that is too small to be read as a whole. */
function useFirstRowZoom(): (options?: FitOptions) => void {
  const flow = useReactFlow()
  const { optionsStore, viewportStore, nodesStore, edgesStore } = useReactFlowStoreApi()
  return ({ maxZoom, leastReadableZoom } = {}) => {
    const zoom = flow.getZoom()
    // A fit that stopped at the host's own upper limit isn't zoomed in further. With a limit of
    // 0.5, a zoom of 0.498 counts as there, being above 0.495.
    if (maxZoom !== undefined && zoom >= Number(maxZoom) - SAME_ZOOM) return
    const { width, height } = viewportStore.getState()
    // Frames stay out, because any box level with the row's first one would count into the row's
    // bounds.
    const viewport = firstRowViewport({
      nodes: [...nodesStore.getState().nodeLookup.values()]
        .filter((node) => !node.hidden && !isFrameLike(node))
        .map((node) => ({ id: node.id, ...internalBox(node) })),
      edges: edgesStore.getState().edges.filter(({ hidden }) => !hidden),
      zoom,
      container: { width, height },
      insets: chromeInsets(optionsStore.getState().domNode),
      leastReadableZoom,
    })
    // Without a viewport, as when the whole graph is readable already, the fit stays as it is.
    if (viewport) flow.setViewport(viewport)
  }
}

/** Fits a graph once that opens in a remembered view which no longer shows any of it. */
export function FitIfOutOfView({ options }: FitProps) {
  const isMeasured = useNodesInitialized()
  const fitGraph = useGraphFit()
  const { viewportStore, nodesStore } = useReactFlowStoreApi()
  const isChecked = useRef(false)
  // Kept in a ref so that new options don't run the check again.
  const latest = useLatestRef(options)
  useEffect(() => {
    if (!isMeasured || isChecked.current) return
    isChecked.current = true
    const { transform, width, height } = viewportStore.getState()
    const [x, y, zoom] = transform
    const nodes = [...nodesStore.getState().nodeLookup.values()].filter(({ hidden }) => !hidden)
    // At zoom 0.5 and x = -200, a box at 100 that is 200 wide spans -150 to -50 in the pane, so it
    // is out of view. One that only touches the edge is out too.
    const isSeen = nodes.some((node) => {
      const box = boundsOf([internalBox(node)])
      const [left, top] = [box.x * zoom + x, box.y * zoom + y]
      return left < width && left + box.width * zoom > 0 && top < height && top + box.height * zoom > 0
    })
    if (isSeen) return
    const frame = requestAnimationFrame(() => fitGraph({ ...latest.current, duration: 0 }))
    return () => cancelAnimationFrame(frame)
  }, [isMeasured, fitGraph, latest, viewportStore, nodesStore])
  return null
}
