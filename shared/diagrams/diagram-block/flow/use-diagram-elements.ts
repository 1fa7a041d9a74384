import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { useCallback, useState } from 'react'
import type { Point } from '../../layouts/graph'
import { mergeCanvasNodes } from '../../layouts/node-facts'
import type { DiagramFlowEdge, DiagramFlowNode } from '../elements/elements'
import { flowToDiagram } from '../elements/from-flow'
import { diagramToFlowEdges, diagramToFlowNodes } from '../elements/to-flow'

export interface DiagramElements {
  readonly nodes: readonly DiagramFlowNode[]
  readonly edges: readonly DiagramFlowEdge[]
}

interface State extends DiagramElements {
  readonly diagram: DiagramSpec
  readonly editing: boolean
}

function stateOf(diagram: DiagramSpec, editing: boolean, before?: State): State {
  const nodes = diagramToFlowNodes(diagram, { editing })
  const selected = new Set(before?.edges.filter((edge) => edge.selected).map(({ id }) => id))
  const edges = before?.diagram === diagram ? before.edges : diagramToFlowEdges(diagram)
  return {
    diagram,
    editing,
    nodes: before ? mergeCanvasNodes(before.nodes, nodes) : nodes,
    edges:
      selected.size === 0 ? edges : edges.map((edge) => (selected.has(edge.id) ? { ...edge, selected: true } : edge)),
  }
}

interface ElementsOf {
  readonly diagram: DiagramSpec
  readonly editing: boolean
  /** Where each box is shown: an arrangement may have moved it. */
  shownPlaces(): ReadonlyMap<string, Point>
  onDiagramChange: ((diagram: DiagramSpec) => void) | undefined
}

/** The boxes and lines of a diagram, which can be changed on the canvas, and the diagram that they make. */
export function useDiagramElements({ diagram, editing, shownPlaces, onDiagramChange }: ElementsOf) {
  const [state, setState] = useState(() => stateOf(diagram, editing))
  let shown = state
  if (state.diagram !== diagram || state.editing !== editing) {
    shown = stateOf(diagram, editing, state)
    setState(shown)
  }
  const latest = useLatestRef({ state: shown, shownPlaces, onDiagramChange })

  /** Saves only where it is asked to, since a canvas also tells of what it measures and selects. */
  const change = useCallback(
    (
      make: (elements: DiagramElements) => Partial<DiagramElements>,
      { saves = false, moved }: { readonly saves?: boolean; readonly moved?: ReadonlyMap<string, Point> } = {},
    ) => {
      const before = latest.current.state
      const next = { ...before, ...make(before) }
      latest.current.state = next
      setState(next)
      const { onDiagramChange: save } = latest.current
      if (!saves || !next.editing || !save) return
      const places = latest.current.shownPlaces()
      const placed = next.nodes.map((node) => {
        const position = moved?.get(node.id) ?? places.get(node.id) ?? node.position
        return { ...node, position }
      })
      save(flowToDiagram(next.diagram, placed, next.edges))
    },
    [latest],
  )
  return { nodes: shown.nodes, edges: shown.edges, change }
}

export type ChangeElements = ReturnType<typeof useDiagramElements>['change']
