/*
 * Renders nothing, but fills the shared `live` object after its renders, so that code outside the
 * library's own tree can select and show boxes.
 */
import { type NodeChange, useReactFlow, useReactFlowStoreApi } from '@xyflow/react'
import { useContext, useLayoutEffect } from 'react'
import { useGraphFit } from '../fit/use-graph-fit'
import type { CanvasLive } from './live'
import { ViewMovesContext } from './moves'

/** Hands the drawn canvas to its menus and tools. */
export function LiveBinder({ live }: { readonly live: CanvasLive }) {
  const flow = useReactFlow()
  const { optionsStore, nodesStore, edgesStore } = useReactFlowStoreApi()
  const moves = useContext(ViewMovesContext)
  const fitGraph = useGraphFit()
  // Without a dependency list this runs after every render, so `show` uses the latest `moves` and
  // `fitGraph`.
  useLayoutEffect(() => {
    live.flow = flow
    live.element = optionsStore.getState().domNode ?? undefined
    live.select = (nodeIds, edgeIds) => {
      const { emitNodeChanges, emitEdgeChanges } = optionsStore.getState()
      emitNodeChanges(selectionChanges(nodesStore.getState().nodes, nodeIds))
      emitEdgeChanges(selectionChanges(edgesStore.getState().edges, edgeIds))
    }
    live.show = (id) => {
      // Must come before the fit, whose move would else count as the program's.
      moves?.mark()
      // At zoom 0.5 the limit is 1, at zoom 2 it stays 2.
      fitGraph({ nodes: [{ id }], maxZoom: Math.max(1, flow.getZoom()) })
    }
  })
  return null
}

function selectionChanges(
  elements: readonly { readonly id: string; readonly selected?: boolean }[],
  ids: readonly string[],
) {
  const wanted = new Set(ids)
  // Only differences: with a selected and b wanted, a is cleared and b set.
  return elements.flatMap(({ id, selected = false }): Extract<NodeChange, { type: 'select' }>[] =>
    selected === wanted.has(id) ? [] : [{ id, type: 'select', selected: !selected }],
  )
}
