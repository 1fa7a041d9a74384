/*
 * Joins the edits of a diagram to the canvas: it builds the details that the menus are given,
 * finds a place in view for a new box, and holds the box whose name is being asked for. Edits run
 * through the `change` and `keepPlaces` of the arranged diagram, so they share its state. The
 * caller has to put the React Flow instance into `flow`, since `addBox` does nothing without it.
 */
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import type { ReactFlowInstance } from '@xyflow/react'
import { useMemo, useRef, useState } from 'react'
import { placeInView } from '../../graph-canvas/fit/place-in-view'
import type { GraphDetails } from '../../graph-canvas/menus/menu'
import type { DiagramFlowNode } from '../elements/elements'
import { boxesOf } from './opening-keeper'
import type { DiagramFlowProps } from './props'
import type { ArrangedDiagram } from './use-arranged-diagram'
import { useEdits } from './use-edits'

/** As large as a box with a short name. */
const NEW_BOX = { width: 168, height: 56 }

/** Adding, naming and removing boxes and lines, as far as the diagram's owner lets people do it. */
export function useAuthoring(props: DiagramFlowProps, arranged: ArrangedDiagram, canAuthor: boolean) {
  const { diagram, frame, details: hostDetails } = props
  const { arrangement, nodes, change } = arranged
  const isUnified = useUnifiedBlocks()
  const flow = useRef<ReactFlowInstance>(undefined)
  /** The box whose name is being asked for. */
  const [renamed, setRenamed] = useState<DiagramFlowNode>()
  const edits = useEdits({ diagram, change, keepPlaces: arrangement.keepPlaces, askName: setRenamed })

  const details = useMemo((): GraphDetails | undefined => {
    const hosts = isUnified ? hostDetails : undefined
    if (!canAuthor) return hosts
    // The order of the spreads decides who wins. A host's `openDetails` replaces renaming, while
    // verbs are merged one by one: a host that gives only `removeNode` replaces that one and
    // leaves the others in force.
    return { openDetails: edits.verbs.renameNode, ...hosts, verbs: { ...edits.verbs, ...hosts?.verbs } }
  }, [isUnified, canAuthor, edits, hostDetails])

  function addBox(): void {
    const canvas = frame.current?.querySelector('.react-flow')
    if (!canvas || !flow.current) return
    const { position, viewport } = placeInView(flow.current, canvas, NEW_BOX, boxesOf(nodes))
    arrangement.takeView()
    if (viewport) void flow.current.setViewport(viewport)
    edits.addBox(position)
  }
  return { flow, edits, details, addBox, renamed, closeNaming: () => setRenamed(undefined) }
}
