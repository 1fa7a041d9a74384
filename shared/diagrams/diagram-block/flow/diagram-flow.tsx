import { TextInputDialog } from '@quendal/design-system/app-dialogs'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { isRecord } from '@quendal/kit/unknown-value'
import { useCanvasPresentation } from '@quendal/rich-content/canvas/presentation'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { useHostCapability } from '@quendal/rich-content/store'
import {
  addEdge,
  type BackgroundVariant,
  type Node,
  type OnNodesChange,
  type OnSelectionChangeFunc,
  type ReactFlowInstance,
  type ReactFlowProps,
} from '@xyflow/react'
import { type ReactNode, type RefObject, useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { GraphArrangement } from '../../graph-canvas/arrangement/arrangement'
import type { ArrangementStore } from '../../graph-canvas/arrangement/record'
import { useGraphArrangement } from '../../graph-canvas/arrangement/use-graph-arrangement'
import { GraphCanvas } from '../../graph-canvas/canvas/graph-canvas'
import { CANVAS_SETTINGS } from '../../graph-canvas/canvas/settings'
import { placeInView } from '../../graph-canvas/fit/place-in-view'
import type { GraphDetails, GraphMenu } from '../../graph-canvas/menus/menu'
import { boundsOf } from '../../layouts/measures'
import { GROUP_KIND } from '../../layouts/node-facts'
import { BOX_KINDS, DIAGRAM_EDGE_KIND, type DiagramFlowEdge, type DiagramFlowNode } from '../elements/elements'
import { asideLines, backEdgeArrowRule } from '../faces/aside-lines'
import { registerDiagramKinds } from '../faces/register-kinds'
import { type RunStatus, RunStatusContext } from '../faces/status-mark'
import { wordsIn } from '../faces/words'
import { InfoEditsContext } from './info-behaviour'
import { flowOf, layoutOf, OWN_ARRANGEMENT } from './layout'
import { boxesOf, firstViewIn, OpeningKeeper, type SeenDiagram } from './opening-keeper'
import { standsAsDrawn } from './own-places'
import { intoGroups, type NewGroups, regrouped } from './regrouped'
import { roughlyPlaced } from './rough-places'
import { addGroup, backgroundGroup, fileGroup } from './tools'
import { type ChangeElements, useDiagramElements } from './use-diagram-elements'
import { useEdits } from './use-edits'
import { useKeptArrangement } from './use-kept-arrangement'

declare module '@quendal/rich-content/store' {
  interface HostCapabilities {
    graphMenu: GraphMenu
  }
}

/** What is selected on the canvas; nothing where both are null. */
interface DiagramSelection {
  readonly kind: 'node' | 'edge' | null
  readonly id: string | null
}

export interface DiagramFlowProps {
  readonly diagram: DiagramSpec
  /** It has a tab of the canvas to itself. */
  readonly workspace: boolean
  /** It stands in a page, which goes on scrolling over it. */
  readonly inline: boolean
  readonly showMiniMap: boolean
  setShowMiniMap(isShown: boolean): void
  readonly backgroundVariant: BackgroundVariant
  setBackgroundVariant(variant: BackgroundVariant): void
  onExportImage(): unknown
  onPrint?(): unknown
  onExportJson?(): unknown
  readonly onNodeClick?: ReactFlowProps['onNodeClick']
  onSelectionChange?(selection: DiagramSelection): void
  onFlowReady?(flow: ReactFlowInstance): void
  readonly menu?: GraphMenu
  readonly details?: GraphDetails
  readonly runStatus?: RunStatus
  readonly toolbarEnd?: ReactNode
  readonly editing: boolean
  /** Boxes and lines can be added and removed with `full` alone. With any other word they can only be moved. */
  readonly authoring?: string
  onDiagramChange?(diagram: DiagramSpec): void
  /** The element around the canvas, which is also what is captured. */
  readonly frame: RefObject<HTMLDivElement | null>
  /** Holds the boxes as they stand, for whoever prints them. */
  readonly shownNodes: RefObject<readonly Node[]>
}

/** The diagram on a canvas. It waits until it is known how the person left it. */
export function DiagramFlow(props: DiagramFlowProps) {
  const kept = useKeptArrangement()
  if (!kept) return <div className="size-full" aria-busy />
  return <ArrangedFlow key={kept.version} {...props} store={kept.store} />
}

const NO_GROUPS: NewGroups = new Map()
const NO_RUN: RunStatus = new Map()
/** As large as a box with a short name. */
const NEW_BOX = { width: 168, height: 56 }
const FOLDS = { initial: () => [] }
/** Either zooms together with the wheel, also where the wheel alone scrolls the page. */
const ZOOM_KEYS = ['Meta', 'Control']

const nameOf = ({ type, data }: Node) =>
  type === BOX_KINDS.person || type === GROUP_KIND ? undefined : wordsIn(data.label) || undefined

function ArrangedFlow({ store, ...props }: DiagramFlowProps & { readonly store: ArrangementStore }) {
  const { diagram, workspace, inline, editing, authoring = 'full', frame, shownNodes, runStatus = NO_RUN } = props
  const { backgroundVariant, setBackgroundVariant, onExportImage, onPrint, onExportJson } = props
  const isUnified = useUnifiedBlocks()
  const hostMenu = useHostCapability('graphMenu')
  const presentation = useCanvasPresentation()
  const canAuthor = editing && authoring === 'full'

  const seen = useRef<SeenDiagram>(undefined)
  const isAsDrawn = useMemo(() => standsAsDrawn(diagram), [diagram])
  // The arrangement in force is only known once the boxes have been arranged by it.
  const [arrangedBy, setArrangedBy] = useState<string>(OWN_ARRANGEMENT.id)
  const direction = useMemo(() => flowOf(diagram, arrangedBy, isAsDrawn), [diagram, arrangedBy, isAsDrawn])
  const {
    nodes,
    edges,
    change: changeElements,
  } = useDiagramElements({
    diagram: useMemo(() => (isAsDrawn ? diagram : roughlyPlaced(diagram)), [diagram, isAsDrawn]),
    editing,
    freeChildren: canAuthor,
    direction,
    // Until the layout has answered, the boxes stand where they are of no use to anybody else.
    shownNodes() {
      const known = seen.current?.isArranged ? shownNodes.current : diagram.nodes
      return new Map(known.map((node) => [node.id, node]))
    },
    onDiagramChange: props.onDiagramChange,
  })

  // The first view is the diagram's. Once a person has changed how it is seen, only the arrangement moves it.
  const [isTheirs, setTheirs] = useState(() => {
    const kept = store.read()
    return isRecord(kept) && kept.viewport !== undefined
  })
  const takeOver = useCallback(() => setTheirs(true), [])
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

  const arranged = useRef<GraphArrangement>(undefined)
  const onNodesChange: OnNodesChange = useCallback(
    (changes) => {
      const moves = changes.getByType('position')
      const moved = new Map(
        moves.flatMap(({ id, position, dragging }) => (position && !dragging ? [[id, position] as const] : [])),
      )
      const isResized = changes
        .getByType('dimensions')
        .some(({ setAttributes, resizing }) => setAttributes && !resizing)
      const saves = moved.size > 0 || isResized || changes.getByType('remove').length > 0
      if (moves.length > 0) takeOver()
      let groups = NO_GROUPS
      const { current: placed } = arranged
      if (canAuthor && placed && moved.size > 0) {
        const after = changes.applyTo([...placed.nodes])
        groups = regrouped(after, seen.current?.edges ?? [], new Set(moved.keys()), placed.folded)
        for (const [id, { position }] of groups) moved.set(id, position)
        if (groups.size > 0) placed.keepPlaces(Object.fromEntries(moved))
      }
      change((now) => ({ nodes: intoGroups(changes.applyTo([...now.nodes]) as DiagramFlowNode[], groups) }), {
        saves,
        moved,
      })
    },
    [change, takeOver, canAuthor],
  )
  const arrangement = useGraphArrangement({
    nodes,
    edges,
    own: OWN_ARRANGEMENT,
    arrangeOwn: !isAsDrawn,
    arrange: useMemo(() => layoutOf(diagram), [diagram]),
    store,
    opening,
    folds: FOLDS,
    minZoom: CANVAS_SETTINGS.minZoom,
    frameOf: () => frame.current,
    nameOf,
    openDensity: 'cards',
    onNodesChange,
    onError: (failure) => console.warn('[diagrams] A diagram could not be arranged.', failure),
  })
  const { nodes: shown, minZoom } = arrangement
  const isOurs = !isTheirs && arrangement.arrangement === OWN_ARRANGEMENT.id
  if (arrangement.arrangement !== arrangedBy) setArrangedBy(arrangement.arrangement)
  useLayoutEffect(() => {
    shownNodes.current = shown
    arranged.current = arrangement
    seen.current = {
      nodes: shown,
      edges,
      direction,
      presentation,
      workspace,
      minZoom,
      isOurs,
      isArranged: arrangement.arranged,
    }
  })

  const aside = [...asideLines(shown, edges)].join('\n')
  const lineArrival = useMemo(() => backEdgeArrowRule(new Set(aside.split('\n'))), [aside])

  const latestProps = useLatestRef(props)
  // Another function would be told of the selection anew.
  const tellSelection: OnSelectionChangeFunc = useCallback(
    ({ nodes: [node], edges: [edge] }) => {
      const kind = node ? 'node' : edge ? 'edge' : null
      latestProps.current.onSelectionChange?.({ kind, id: (node ?? edge)?.id ?? null })
    },
    [latestProps],
  )

  const flow = useRef<ReactFlowInstance>(undefined)
  const [renamed, setRenamed] = useState<DiagramFlowNode>()
  const edits = useEdits({ diagram, change, keepPlaces: arrangement.keepPlaces, askName: setRenamed })
  const addBox = () => {
    const canvas = frame.current?.querySelector('.react-flow')
    if (!canvas || !flow.current) return
    const { position, viewport } = placeInView(flow.current, canvas, NEW_BOX, boxesOf(shown))
    arrangement.takeView()
    if (viewport) void flow.current.setViewport(viewport)
    edits.addBox(position)
  }
  const details = useMemo((): GraphDetails | undefined => {
    const hosts = isUnified ? props.details : undefined
    if (!canAuthor) return hosts
    return { openDetails: edits.verbs.renameNode, ...hosts, verbs: { ...edits.verbs, ...hosts?.verbs } }
  }, [isUnified, canAuthor, edits, props.details])

  async function exportWhole(): Promise<void> {
    const canvas = frame.current
    if (!canvas) throw new Error('There is no diagram to save yet.')
    const { exportFullDiagramPng } = await loadWithRecovery(() => import('../paper/capture'))
    await exportFullDiagramPng(canvas, diagram, boundsOf(boxesOf(shown)))
  }
  const groups = [
    ...(canAuthor ? [addGroup(addBox)] : []),
    arrangement.group(),
    ...(editing ? [] : [backgroundGroup(backgroundVariant, setBackgroundVariant)]),
    fileGroup({ onExportImage, onExportWhole: exportWhole, onPrint, onExportJson }),
  ]
  return (
    <RunStatusContext value={runStatus}>
      <InfoEditsContext value={canAuthor ? edits.info : undefined}>
        <GraphCanvas
          registry={registerDiagramKinds()}
          nodes={shown}
          edges={edges}
          onNodesChange={arrangement.onNodesChange}
          onEdgesChange={(changes) =>
            change((now) => ({ edges: changes.applyTo([...now.edges]) as DiagramFlowEdge[] }), {
              saves: changes.getByType('remove').length > 0,
            })
          }
          onConnect={(connection) => {
            const line = { ...connection, type: DIAGRAM_EDGE_KIND, data: {} }
            change((now) => ({ edges: addEdge(line, [...now.edges]) as DiagramFlowEdge[] }), { saves: true })
          }}
          nodesConnectable={canAuthor}
          edgesReconnectable={false}
          deleteKeyCode={canAuthor ? 'Backspace' : null}
          minZoom={minZoom}
          density={arrangement.density}
          folded={arrangement.folded}
          onFoldedChange={(folded) => {
            takeOver()
            arrangement.onFoldedChange(folded)
          }}
          onFoldControls={arrangement.onFoldControls}
          refitOnFold={false}
          onMoveStart={(isPersons) => {
            if (isPersons) takeOver()
            arrangement.onMoveStart(isPersons)
          }}
          onMoveEnd={arrangement.onMoveEnd}
          lineArrival={lineArrival}
          backgroundVariant={backgroundVariant}
          zoomOnScroll={!inline}
          preventScrolling={!inline}
          zoomActivationKeyCode={ZOOM_KEYS}
          onInit={(instance) => {
            flow.current = instance
            props.onFlowReady?.(instance)
          }}
          onNodeClick={props.onNodeClick}
          onSelectionChange={tellSelection}
          menu={isUnified ? (props.menu ?? hostMenu) : undefined}
          menuLabel="Diagram"
          details={details}
          chrome={{
            toolbar: { groups, 'aria-label': 'Diagram tools' },
            minimap: { on: props.showMiniMap, onChange: props.setShowMiniMap },
          }}
          slots={{
            toolbarEnd: props.toolbarEnd,
            overlays: (
              <>
                {arrangement.fitLayer}
                <OpeningKeeper
                  seen={seen}
                  pane={frame}
                  isOurs={isOurs && arrangement.arranged}
                  nodes={shown}
                  pinches={inline}
                  onPinched={takeOver}
                />
              </>
            ),
          }}
        />
        <TextInputDialog
          open={renamed !== undefined}
          onOpenChange={(isOpen) => !isOpen && setRenamed(undefined)}
          title="Rename"
          defaultValue={wordsIn(renamed?.data.label)}
          onConfirm={(label) => {
            if (renamed) edits.rename(renamed.id, label)
            setRenamed(undefined)
          }}
        />
      </InfoEditsContext>
    </RunStatusContext>
  )
}
