/*
 * Holds a diagram as boxes and lines of the canvas, and turns them back into a diagram when a
 * change asks to be saved. New props are merged into the state during rendering, so that what is
 * selected outlasts another diagram. Changes build on the newest state, even if it hasn't been
 * rendered yet. For saving, places and group sizes come from `shownNodes`, as this state may not
 * have them.
 */
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { useCallback, useState } from 'react'
import { mergeLiveNodes } from '../../graph-canvas/canvas/live-nodes'
import { handleSides } from '../../layouts/diagram-layout'
import type { GraphNode, Point } from '../../layouts/graph'
import { GROUP_KIND } from '../../layouts/node-facts'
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
  readonly freeChildren: boolean
  readonly direction: string
}

type Source = Pick<State, 'diagram' | 'editing' | 'freeChildren' | 'direction'>

const unselected = <Element extends { readonly selected?: boolean }>(elements: readonly Element[]) =>
  elements.map((element) => (element.selected ? { ...element, selected: false } : element))

/** What is selected stays so when the diagram changes, but not when its editing ends. */
function stateOf(source: Source, before?: State): State {
  const { diagram, editing, freeChildren, direction } = source
  const made = diagramToFlowNodes(diagram, { editing, freeChildren, sides: handleSides(direction) })
  if (!before) return { ...source, nodes: made, edges: diagramToFlowEdges(diagram) }
  const nodes = mergeLiveNodes(before.nodes, made)
  // Lines are made anew only for another diagram object. If just the direction or the editing has
  // changed, the old array stays, with its selection.
  const edges = before.diagram === diagram ? before.edges : withSelection(diagramToFlowEdges(diagram), before.edges)
  // The selection is dropped only on the step from editing to not editing. A diagram that wasn't
  // being edited before keeps it.
  if (!before.editing || editing) return { ...source, nodes, edges }
  return { ...source, nodes: unselected(nodes), edges: unselected(edges) }
}

/**
 * Lines are matched by id. With nothing selected, the array that came in is handed back as it is.
 */
function withSelection(edges: readonly DiagramFlowEdge[], before: readonly DiagramFlowEdge[]) {
  const selected = new Set(before.filter((edge) => edge.selected).map(({ id }) => id))
  return selected.size === 0 ? edges : edges.map((edge) => (selected.has(edge.id) ? { ...edge, selected: true } : edge))
}

type ShownNode = Pick<GraphNode, 'position' | 'width' | 'height' | 'measured'>

/**
 * The place where a box was just put down wins over the one where it is shown, and that over its
 * own. With a shown x of 40 and a move to 90, 90 is saved. Only groups are given a size here:
 * their own first, then the shown one, then the measured one.
 */
function asShown(node: DiagramFlowNode, shown: ShownNode | undefined, movedTo: Point | undefined): DiagramFlowNode {
  const position = movedTo ?? shown?.position ?? node.position
  if (node.type !== GROUP_KIND) return { ...node, position }
  const width = node.width ?? shown?.width ?? shown?.measured?.width
  const height = node.height ?? shown?.height ?? shown?.measured?.height
  return { ...node, position, width, height }
}

interface ElementsOf {
  readonly diagram: DiagramSpec
  readonly editing: boolean
  /** Boxes can be dragged out of their groups. */
  readonly freeChildren: boolean
  /** Which way the diagram flows as it is arranged. */
  readonly direction: string
  /** The boxes as they are shown: an arrangement may have moved them, and given groups another size. */
  shownNodes(): ReadonlyMap<string, ShownNode>
  onDiagramChange: ((diagram: DiagramSpec) => void) | undefined
}

/** The boxes and lines of a diagram, which can be changed on the canvas, and the diagram that they make. */
export function useDiagramElements({ shownNodes, onDiagramChange, ...source }: ElementsOf) {
  const [state, setState] = useState(() => stateOf(source))
  let shown = state
  const { diagram, editing, freeChildren, direction } = source
  // The diagram is compared by identity, so callers have to keep the object stable. A component
  // that built a new one in each of its own renders would set state here without end.
  const isSame =
    state.diagram === diagram &&
    state.editing === editing &&
    state.freeChildren === freeChildren &&
    state.direction === direction
  if (!isSame) {
    shown = stateOf(source, state)
    // React renders again at once when state is set during rendering. `shown` already carries the
    // new elements through the rest of this pass.
    setState(shown)
  }
  const latest = useLatestRef({ state: shown, shownNodes, onDiagramChange })

  /** Saves only where it is asked to, since a canvas also tells of what it measures and selects. */
  const change = useCallback(
    (
      make: (elements: DiagramElements) => Partial<DiagramElements>,
      { saves = false, moved }: { readonly saves?: boolean; readonly moved?: ReadonlyMap<string, Point> } = {},
    ) => {
      const before = latest.current.state
      const next = { ...before, ...make(before) }
      // Written at once, not at the next render: if two boxes are removed one right after the
      // other, the second removal has to start from what the first has left.
      latest.current.state = next
      setState(next)
      const { onDiagramChange: save } = latest.current
      // Outside of editing a change stays on the canvas, even if it asks to be saved.
      if (!saves || !next.editing || !save) return
      // These are the places of the last finished render, so a box that was put down just now
      // still has its old one here. `moved` makes up for that.
      const nodes = latest.current.shownNodes()
      const placed = next.nodes.map((node) => asShown(node, nodes.get(node.id), moved?.get(node.id)))
      save(flowToDiagram(next.diagram, placed, next.edges))
    },
    [latest],
  )
  return { nodes: shown.nodes, edges: shown.edges, change }
}

export type ChangeElements = ReturnType<typeof useDiagramElements>['change']
