/*
 * Shows a diagram on an interactive canvas in two stages. The outer component renders an empty,
 * busy element until the kept arrangement, the icons and the measured size are there, and then
 * mounts the inner one. That one takes nodes, edges and `change` from the arrangement hook and
 * hands them to the canvas, whose line edits come back through `change`. When a person folds or
 * moves something, `takeOver` is called before the arrangement hears of it.
 */
import { TextInputDialog } from '@quendal/design-system/app-dialogs'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { useHostCapability } from '@quendal/rich-content/store'
import { addEdge, type Edge, type Node, type OnSelectionChangeFunc } from '@xyflow/react'
import { useCallback, useMemo, useState } from 'react'
import type { ArrangementStore } from '../../graph-canvas/arrangement/record'
import { GraphCanvas } from '../../graph-canvas/canvas/graph-canvas'
import type { GraphMenu } from '../../graph-canvas/menus/menu'
import type { Size } from '../../layouts/graph'
import { DIAGRAM_EDGE_KIND, type DiagramFlowEdge } from '../elements/elements'
import { asideLines, backEdgeArrowRule } from '../faces/aside-lines'
import { registerDiagramKinds } from '../faces/register-kinds'
import { type RunStatus, RunStatusContext } from '../faces/status-mark'
import { wordsIn } from '../faces/words'
import { InfoEditsContext } from './info-behaviour'
import { OpeningKeeper } from './opening-keeper'
import type { DiagramFlowProps } from './props'
import { toolGroups } from './tools'
import { useArrangedDiagram } from './use-arranged-diagram'
import { useAuthoring } from './use-authoring'
import { useKeptArrangement } from './use-kept-arrangement'
import { useLoadedIcons } from './use-loaded-icons'

declare module '@quendal/rich-content/store' {
  // Merged into the store's own interface, so that `useHostCapability('graphMenu')` below is
  // typed.
  interface HostCapabilities {
    graphMenu: GraphMenu
  }
}

/** The diagram on a canvas. It waits until it is known how the person left it. */
export function DiagramFlow(props: DiagramFlowProps) {
  const kept = useKeptArrangement()
  const hasIcons = useLoadedIcons(props.diagram)
  // Measured before the canvas is there, since its size decides how much of the diagram opens.
  const [openingSize, setOpeningSize] = useState<Size>()
  // React calls this with the element on mount and with null on unmount. The null is skipped, so
  // the size outlives the placeholder. With a new function at each render, React would detach and
  // attach the ref each time, and each new size object would cause the next render, without end.
  const measure = useCallback((element: HTMLElement | null) => {
    if (element) setOpeningSize({ width: element.clientWidth, height: element.clientHeight })
  }, [])
  // The placeholder stands while any of the three is missing, so it can be measured while the
  // others are still loading.
  if (!kept || !hasIcons || !openingSize) return <div ref={measure} className="size-full" aria-busy />
  // Another kept version changes the key, so React drops the state of the whole canvas and mounts
  // it anew, instead of carrying state from one version into the next.
  return <ArrangedFlow key={kept.version} {...props} store={kept.store} openingSize={openingSize} />
}

/**
 * One shared empty map: a new one at each render would be another context value and would render
 * all its readers again.
 */
const NO_RUN: RunStatus = new Map()
/** Either zooms together with the wheel, also where the wheel alone scrolls the page. */
const ZOOM_KEYS = ['Meta', 'Control']

interface ArrangedFlowProps extends DiagramFlowProps {
  readonly store: ArrangementStore
  readonly openingSize: Size
}

function ArrangedFlow({ store, openingSize, ...props }: ArrangedFlowProps) {
  const { inline, editing, authoring = 'full', frame, runStatus = NO_RUN } = props
  const isUnified = useUnifiedBlocks()
  const hostMenu = useHostCapability('graphMenu')
  // Left out, `authoring` counts as `full`. With `editing` true and any other word this is false,
  // and lines can then be neither drawn, focused nor deleted by key.
  const canAuthor = editing && authoring === 'full'
  const arranged = useArrangedDiagram(props, { store, openingSize, canAuthor })
  const { arrangement, nodes, edges, change, takeOver } = arranged
  const lineArrival = useLineArrival(nodes, edges)
  const tellSelection = useSelectionTeller(props)
  const { flow, edits, details, addBox, renamed, closeNaming } = useAuthoring(props, arranged, canAuthor)
  return (
    <RunStatusContext value={runStatus}>
      <InfoEditsContext value={canAuthor ? edits.info : undefined}>
        <GraphCanvas
          registry={registerDiagramKinds()}
          nodes={nodes}
          edges={edges}
          onNodesChange={arrangement.onNodesChange}
          onEdgesChange={(changes) =>
            change((now) => ({ edges: changes.applyTo([...now.edges]) as DiagramFlowEdge[] }), {
              saves: changes.getByType('remove').length > 0,
            })
          }
          onConnect={(connection) => {
            // A connection carries only its ends and their handles, so the kind that decides how
            // the line is drawn has to be added here.
            const line = { ...connection, type: DIAGRAM_EDGE_KIND, data: {} }
            // `addEdge` gives back the list as it was if the same ends and handles are joined
            // already. It takes a mutable array, hence the copy of the read-only `now.edges`.
            change((now) => ({ edges: addEdge(line, [...now.edges]) as DiagramFlowEdge[] }), { saves: true })
          }}
          nodesConnectable={canAuthor}
          edgesReconnectable={false}
          // Tab would else stop at each line before it reaches the boxes and the tools, with nothing to do there.
          edgesFocusable={canAuthor}
          deleteKeyCode={canAuthor ? 'Backspace' : null}
          minZoom={arrangement.minZoom}
          density={arrangement.density}
          folded={arrangement.folded}
          onFoldedChange={(folded, pressed) => {
            takeOver()
            arrangement.onFoldedChange(folded, pressed)
          }}
          onFoldControls={arrangement.onFoldControls}
          refitOnFold={false}
          onMoveStart={(isPersons) => {
            // The view also moves without a person, as when the opening is fitted. Such a move
            // must not count as theirs.
            if (isPersons) takeOver()
            arrangement.onMoveStart(isPersons)
          }}
          onMoveEnd={arrangement.onMoveEnd}
          lineArrival={lineArrival}
          linesWait={!arranged.hasStood}
          boxesInSteps
          backgroundVariant={props.backgroundVariant}
          zoomOnScroll={!inline}
          preventScrolling={!inline}
          zoomActivationKeyCode={ZOOM_KEYS}
          onInit={(instance) => {
            // Set before the host is told, so the authoring code has the instance by the time
            // `onFlowReady` runs.
            flow.current = instance
            props.onFlowReady?.(instance)
          }}
          onNodeClick={props.onNodeClick}
          onSelectionChange={tellSelection}
          menu={isUnified ? (props.menu ?? hostMenu) : undefined}
          menuLabel="Diagram"
          details={details}
          chrome={{
            toolbar: {
              groups: toolGroups(props, arranged, canAuthor ? addBox : undefined),
              'aria-label': 'Diagram tools',
            },
            minimap: { on: props.showMiniMap, onChange: props.setShowMiniMap },
          }}
          slots={{
            toolbarEnd: props.toolbarEnd,
            overlays: (
              <>
                {arrangement.fitLayer}
                <OpeningKeeper
                  seen={arranged.seen}
                  pane={frame}
                  isOurs={arranged.isOurs && arrangement.arranged}
                  nodes={arranged.unfolded}
                  pinches={inline}
                  onPinched={takeOver}
                />
              </>
            ),
          }}
        />
        <TextInputDialog
          open={renamed !== undefined}
          onOpenChange={(isOpen) => !isOpen && closeNaming()}
          title="Rename"
          defaultValue={wordsIn(renamed?.data.label)}
          onConfirm={(label) => {
            if (renamed) edits.rename(renamed.id, label)
            closeNaming()
          }}
        />
      </InfoEditsContext>
    </RunStatusContext>
  )
}

/** A new rule only when other lines stand aside: it draws all of them anew. */
function useLineArrival(nodes: readonly Node[], edges: readonly Edge[]) {
  // The ids are joined to one string because strings compare by value, while a new set at each
  // render would make the memo run each time. Ids `a` and `b` become one text of two lines, which
  // is split into the same two ids again. The same ids in another order would count as a change.
  const aside = [...asideLines(nodes, edges)].join('\n')
  return useMemo(() => backEdgeArrowRule(new Set(aside.split('\n'))), [aside])
}

/** One function for good: another one would be told of the selection anew. */
function useSelectionTeller(props: Pick<DiagramFlowProps, 'onSelectionChange'>): OnSelectionChangeFunc {
  // The callback stays the same for good, so it reads the handler through this ref when it is
  // called. Closing over `props` would keep the handler of the first render.
  const latest = useLatestRef(props)
  return useCallback(
    ({ nodes: [node], edges: [edge] }) => {
      // Only the first node and the first edge count, and the node wins: node `a` selected
      // together with edge `e` is told as kind `node` with id `a`. With nothing selected, both
      // kind and id are null.
      const kind = node ? 'node' : edge ? 'edge' : null
      latest.current.onSelectionChange?.({ kind, id: (node ?? edge)?.id ?? null })
    },
    [latest],
  )
}
