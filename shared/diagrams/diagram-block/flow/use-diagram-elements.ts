import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { useCallback, useState } from 'react'
import { handleSides } from '../../layouts/diagram-layout'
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
  readonly direction: string
}

type Source = Pick<State, 'diagram' | 'editing' | 'direction'>

const unselected = <Element extends { readonly selected?: boolean }>(elements: readonly Element[]) =>
  elements.map((element) => (element.selected ? { ...element, selected: false } : element))

/** What is selected stays so when the diagram changes, but not when its editing ends. */
function stateOf(source: Source, before?: State): State {
  const { diagram, editing, direction } = source
  const made = diagramToFlowNodes(diagram, { editing, sides: handleSides(direction) })
  if (!before) return { ...source, nodes: made, edges: diagramToFlowEdges(diagram) }
  const nodes = mergeCanvasNodes(before.nodes, made)
  const edges = before.diagram === diagram ? before.edges : withSelection(diagramToFlowEdges(diagram), before.edges)
  if (!before.editing || editing) return { ...source, nodes, edges }
  return { ...source, nodes: unselected(nodes), edges: unselected(edges) }
}

function withSelection(edges: readonly DiagramFlowEdge[], before: readonly DiagramFlowEdge[]) {
  const selected = new Set(before.filter((edge) => edge.selected).map(({ id }) => id))
  return selected.size === 0 ? edges : edges.map((edge) => (selected.has(edge.id) ? { ...edge, selected: true } : edge))
}

interface ElementsOf {
  readonly diagram: DiagramSpec
  readonly editing: boolean
  /** Which way the diagram flows as it is arranged. */
  readonly direction: string
  /** Where each box is shown: an arrangement may have moved it. */
  shownPlaces(): ReadonlyMap<string, Point>
  onDiagramChange: ((diagram: DiagramSpec) => void) | undefined
}

/** The boxes and lines of a diagram, which can be changed on the canvas, and the diagram that they make. */
export function useDiagramElements({ shownPlaces, onDiagramChange, ...source }: ElementsOf) {
  const [state, setState] = useState(() => stateOf(source))
  let shown = state
  const { diagram, editing, direction } = source
  if (state.diagram !== diagram || state.editing !== editing || state.direction !== direction) {
    shown = stateOf(source, state)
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
