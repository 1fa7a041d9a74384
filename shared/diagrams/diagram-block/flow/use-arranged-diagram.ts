import { isRecord } from '@quendal/kit/unknown-value'
import { useCanvasPresentation } from '@quendal/rich-content/canvas/presentation'
import type { Node } from '@xyflow/react'
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { GraphArrangement } from '../../graph-canvas/arrangement/arrangement'
import type { ArrangementStore } from '../../graph-canvas/arrangement/record'
import { seenGraph } from '../../graph-canvas/arrangement/seen-graph'
import { useGraphArrangement } from '../../graph-canvas/arrangement/use-graph-arrangement'
import { CANVAS_SETTINGS } from '../../graph-canvas/canvas/settings'
import { loadLayoutEngine } from '../../layouts/engine/load'
import type { Size } from '../../layouts/graph'
import { GROUP_KIND } from '../../layouts/node-facts'
import { BOX_KINDS } from '../elements/elements'
import { wordsIn } from '../faces/words'
import { foldedAtFirst } from '../org-chart/first-folds'
import { flowOf, layoutOf, OWN_ARRANGEMENT } from './layout'
import { firstViewIn, type SeenDiagram } from './opening-keeper'
import { standsAsDrawn } from './own-places'
import type { DiagramFlowProps } from './props'
import { roughlyPlaced } from './rough-places'
import { type ChangeElements, useDiagramElements } from './use-diagram-elements'
import { useNodesChange } from './use-nodes-change'

const nameOf = ({ type, data }: Node) =>
  type === BOX_KINDS.person || type === GROUP_KIND ? undefined : wordsIn(data.label) || undefined

interface ArrangingDiagram {
  readonly store: ArrangementStore
  /** How large the canvas was before it was drawn. */
  readonly openingSize: Size
  readonly canAuthor: boolean
}

/** The boxes and lines of a diagram in their places, and whose view of them holds. */
export function useArrangedDiagram(props: DiagramFlowProps, { store, openingSize, canAuthor }: ArrangingDiagram) {
  const { diagram, workspace, editing, frame, shownNodes } = props
  const presentation = useCanvasPresentation()
  const seen = useRef<SeenDiagram>(undefined)
  const arranged = useRef<GraphArrangement>(undefined)

  const isAsDrawn = useMemo(() => standsAsDrawn(diagram), [diagram])
  // The arrangement in force is only known once the boxes have been arranged by it.
  const [arrangedBy, setArrangedBy] = useState<string>(OWN_ARRANGEMENT.id)
  const direction = useMemo(() => flowOf(diagram, arrangedBy, isAsDrawn), [diagram, arrangedBy, isAsDrawn])
  const elements = useDiagramElements({
    diagram: useMemo(() => (isAsDrawn ? diagram : roughlyPlaced(diagram)), [diagram, isAsDrawn]),
    editing,
    freeChildren: canAuthor,
    direction,
    // Until the layout has answered, the boxes stand where they are of no use to anybody else.
    shownNodes() {
      const known = seen.current?.isArranged ? (arranged.current?.nodes ?? []) : diagram.nodes
      return new Map(known.map((node) => [node.id, node]))
    },
    onDiagramChange: props.onDiagramChange,
  })
  const { edges } = elements

  // It loads while the canvas measures the boxes. A failure is told by the layout that needs it.
  useEffect(() => {
    if (!isAsDrawn) loadLayoutEngine().catch(() => {})
  }, [isAsDrawn])

  // The first view is the diagram's. Once a person has changed how it is seen, only the arrangement moves it.
  const [isTheirs, setTheirs] = useState(() => {
    const kept = store.read()
    return isRecord(kept) && kept.viewport !== undefined
  })
  const takeOver = useCallback(() => setTheirs(true), [])
  const { change: changeElements } = elements
  const change: ChangeElements = useCallback(
    (make, options) => {
      if (options?.saves) takeOver()
      changeElements(make, options)
    },
    [changeElements, takeOver],
  )
  const [opening] = useState(() => ({
    settled: true,
    firstView: (pane: Element) => (seen.current?.isOurs ? firstViewIn(pane, seen.current) : undefined),
  }))

  // An edit saves each box where it stands, and nobody has arranged those of a branch that opens folded.
  const opensWhole = isAsDrawn || props.onDiagramChange !== undefined
  const arrangement = useGraphArrangement({
    nodes: elements.nodes,
    edges,
    own: OWN_ARRANGEMENT,
    arrangeOwn: !isAsDrawn,
    arrange: useMemo(() => layoutOf(diagram), [diagram]),
    store,
    opening,
    folds: { initial: () => (opensWhole ? [] : foldedAtFirst(diagram, openingSize)) },
    minZoom: CANVAS_SETTINGS.minZoom,
    frameOf: () => frame.current,
    nameOf,
    openDensity: 'cards',
    onNodesChange: useNodesChange({ canAuthor, change, takeOver, arranged, seen }),
    onError: (failure) => console.warn('[diagrams] A diagram could not be arranged.', failure),
  })
  const { nodes, folded, minZoom, arranged: isArranged } = arrangement
  const unfolded = useMemo(() => seenGraph(nodes, edges, folded), [nodes, edges, folded])
  const isOurs = !isTheirs && arrangement.arrangement === OWN_ARRANGEMENT.id
  if (arrangement.arrangement !== arrangedBy) setArrangedBy(arrangement.arrangement)
  // Later arrangements move boxes that are seen, and their lines go along.
  const [hasStood, setStood] = useState(isArranged)
  if (isArranged && !hasStood) setStood(true)
  useLayoutEffect(() => {
    shownNodes.current = unfolded.nodes
    arranged.current = arrangement
    seen.current = { ...unfolded, folded, direction, presentation, workspace, minZoom, isOurs, isArranged }
  })
  return { arrangement, nodes, unfolded: unfolded.nodes, edges, seen, isOurs, hasStood, change, takeOver }
}

export type ArrangedDiagram = ReturnType<typeof useArrangedDiagram>
