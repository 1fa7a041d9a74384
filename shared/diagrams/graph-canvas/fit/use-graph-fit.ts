import type { Box } from '@quendal/diagrams/layouts/graph'
import { type InternalNode, useReactFlowStoreApi } from '@xyflow/react'
import { useCallback } from 'react'
import { isFrameLike } from '../canvas/drawn'
import { readChrome } from './chrome-reading'
import type { FitOptions } from './fit-options'
import { fitPadding, marginOf, viewportFor } from './fit-padding'

/** Frames have their titles above themselves. */
export const TITLE_ROOM = 30
const FIT_MS = 300

export const internalBox = ({ internals, measured, width, height }: InternalNode): Box => ({
  ...internals.positionAbsolute,
  width: measured.width ?? width ?? 0,
  height: measured.height ?? height ?? 0,
})

/**
 * Brings all of the graph, or some boxes, into view, clear of the tools. Answers false when something else moved the
 * view meanwhile. The library's own fit waits for an animation frame, which a hidden window never gets.
 */
export function useGraphFit(): (options?: FitOptions) => Promise<boolean> {
  const { optionsStore, viewportStore, nodesStore } = useReactFlowStoreApi()
  return useCallback(
    async (options = {}) => {
      const { panZoom, domNode, minZoom, maxZoom } = optionsStore.getState()
      const { width, height } = viewportStore.getState()
      const wanted = options.nodes && new Set(options.nodes.map(({ id }) => id))
      const nodes = [...nodesStore.getState().nodeLookup.values()].filter(
        ({ id, hidden }) => !hidden && (!wanted || wanted.has(id)),
      )
      if (!panZoom || nodes.length === 0) return false
      const pane = { width, height }
      const fit = {
        pane,
        boxes: nodes.map(internalBox),
        minZoom: options.minZoom ?? minZoom,
        maxZoom: options.maxZoom ?? maxZoom,
      }
      const padding = fitPadding({
        ...fit,
        chrome: readChrome(domNode),
        margin: marginOf(options, pane),
        extraTop: nodes.some(isFrameLike) ? TITLE_ROOM : 0,
      })
      const { duration = FIT_MS, ease, interpolate } = options
      return panZoom.setViewport(viewportFor(fit, padding), { duration, ease, interpolate })
    },
    [optionsStore, viewportStore, nodesStore],
  )
}
