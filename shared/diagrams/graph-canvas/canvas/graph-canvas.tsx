import { useDrawnCount } from '@quendal/design-system/use-drawn-count'
import './canvas.css'
import {
  BackgroundVariant,
  type Edge,
  type MiniMapProps,
  type Node,
  ReactFlow,
  type ReactFlowProps,
  type Viewport,
} from '@xyflow/react'
import { type Ref, useId, useMemo, useState } from 'react'
import type { FitOptions } from '../fit/fit-options'
import { type FoldOptions, useFolds } from '../folds/use-folds'
import type { KindRegistry } from '../kinds/create-kind-registry'
import { EdgeLabelLayout } from '../lines/edge-label-layout'
import type { EdgeLabelOptions } from '../lines/edge-label-options'
import { arrowheadPlan, type LineArrival } from '../lines/line-arrival'
import { graphMenuSections } from '../menus/graph-menu-sections'
import type { GraphDetails, GraphMenu } from '../menus/menu'
import { resolveMenuTarget } from '../menus/menu-target'
import { menuHeading } from '../menus/names'
import type { NodeDensity } from '../names/density'
import type { ChromeSettings } from '../tools/chrome'
import { CanvasLayers, type CanvasSlots } from './canvas-layers'
import { CanvasSurroundings } from './canvas-surroundings'
import { foldedEdges, foldedNodes, framesBehindLines, isFrameLike } from './drawn'
import { handleCanvasKey } from './keys'
import type { CanvasLive } from './live'
import { BOXES_AT_ONCE, CANVAS_SETTINGS, READ_ONLY, TAKES_PRESSES } from './settings'
import { CANVAS_THEME } from './theme'
import { useLinesInSteps } from './use-lines-in-steps'
import { useMoves } from './use-moves'
import { rememberedView } from './view-memory'

type LibraryProps = Omit<
  ReactFlowProps,
  'nodes' | 'edges' | 'nodeTypes' | 'edgeTypes' | 'children' | 'onMoveStart' | 'onMoveEnd' | 'fitViewOptions'
>

/** All other properties go to the library as they are. */
export interface GraphCanvasProps extends LibraryProps, FoldOptions {
  readonly registry: KindRegistry
  readonly nodes?: readonly Node[]
  readonly edges?: readonly Edge[]
  readonly slots?: CanvasSlots
  /** Nothing can be moved, connected or removed. */
  readonly readOnly?: boolean
  readonly backgroundColor?: string
  readonly backgroundVariant?: BackgroundVariant
  /** A minimap beside that of the tools. */
  readonly minimap?: Partial<MiniMapProps>
  readonly chrome?: ChromeSettings
  readonly framesBehindLines?: boolean
  readonly menu?: GraphMenu
  readonly menuLabel?: string
  readonly details?: GraphDetails
  /** Under this name the page remembers view and folds. A host that keeps an arrangement gives none. */
  readonly sessionId?: string
  readonly edgeLabels?: EdgeLabelOptions
  readonly density?: NodeDensity
  readonly lineArrival?: LineArrival
  readonly fitViewOptions?: FitOptions
  /** No lines are drawn for now: while boxes find their places, each step would send all lines another way. */
  readonly linesWait?: boolean
  /** Many boxes come a few at a time. The host then knows itself what is to be seen first, since the library doesn't. */
  readonly boxesInSteps?: boolean
  /** Whether the move is a person's, and the view as it begins. */
  onMoveStart?(isPersons: boolean, viewport: Viewport): void
  onMoveEnd?(isPersons: boolean, viewport: Viewport): void
  readonly ref?: Ref<HTMLDivElement>
}

const NO_SLOTS: CanvasSlots = {}
const NO_NODES: readonly Node[] = []
const NO_EDGES: readonly Edge[] = []
const NO_DETAILS: GraphDetails = {}

/** A graph to look at, to move and to fold. Where its boxes stand is decided by its host. */
export function GraphCanvas({
  registry,
  nodes = NO_NODES,
  edges = NO_EDGES,
  slots = NO_SLOTS,
  readOnly = false,
  backgroundColor = 'hsl(var(--border))',
  backgroundVariant = BackgroundVariant.Dots,
  minimap,
  chrome,
  framesBehindLines: putsFramesBehind = true,
  menu: Menu,
  menuLabel = 'Graph',
  details = NO_DETAILS,
  sessionId,
  edgeLabels,
  density = 'cards',
  lineArrival,
  linesWait = false,
  boxesInSteps = false,
  foldable,
  folded,
  onFoldedChange,
  onFoldControls,
  foldsAlong,
  refitOnFold,
  fitView = false,
  fitViewOptions,
  onMoveStart,
  onMove,
  onMoveEnd,
  onKeyDown,
  onContextMenuCapture,
  deleteKeyCode,
  style,
  ref,
  ...libraryProps
}: GraphCanvasProps) {
  const id = useId()
  const [live] = useState((): CanvasLive => ({ groups: [] }))
  const [labelLayout] = useState(() => new EdgeLabelLayout())
  const [remembered] = useState(() => rememberedView(sessionId).viewport)
  const { moves, ...moving } = useMoves({ sessionId, onMoveStart, onMove, onMoveEnd, element: libraryProps })

  const { drawn, selfLinked } = useMemo(() => withoutSelfLinks(edges), [edges])
  const folds = useFolds({
    nodes,
    edges: drawn,
    sessionId,
    foldable,
    folded,
    onFoldedChange,
    onFoldControls,
    foldsAlong,
    refitOnFold,
  })
  const seenEdges = useMemo(() => foldedEdges(drawn, folds.state), [drawn, folds.state])
  // The library takes in all boxes or lines again whenever it gets another list.
  const libraryEdges = useLinesInSteps(seenEdges, linesWait, live)
  const drawnBoxes = useDrawnCount(nodes.length, boxesInSteps ? BOXES_AT_ONCE : nodes.length)
  const libraryNodes = useMemo(() => {
    const seen = foldedNodes(nodes.slice(0, drawnBoxes), folds.state)
    return [...(putsFramesBehind ? framesBehindLines(seen) : seen)]
  }, [nodes, drawnBoxes, folds.state, putsFramesBehind])
  const arrowheads = useMemo(() => arrowheadPlan(seenEdges, lineArrival), [seenEdges, lineArrival])

  const { openDetails } = details
  const opensDetails = openDetails && {
    // A double press would zoom in as well.
    zoomOnDoubleClick: false,
    onNodeDoubleClick: (_event: unknown, node: Node) => {
      if (!isFrameLike(node)) openDetails(node)
    },
  }
  const canvas = (
    <ReactFlow
      // Two canvases of a page would else share the ids of their arrowheads.
      id={id}
      {...CANVAS_SETTINGS}
      {...opensDetails}
      {...(Menu && TAKES_PRESSES)}
      {...(readOnly && READ_ONLY)}
      fitView={fitView && !chrome}
      fitViewOptions={fitViewOptions}
      {...libraryProps}
      {...moving.elementProps}
      {...moving.libraryProps}
      {...(remembered && { defaultViewport: remembered, fitView: false })}
      nodes={nodes === NO_NODES ? undefined : libraryNodes}
      edges={edges === NO_EDGES ? undefined : libraryEdges}
      nodeTypes={registry.nodeTypes()}
      edgeTypes={registry.edgeTypes()}
      deleteKeyCode={null}
      panActivationKeyCode={null}
      // A press on the empty canvas gives it the keyboard.
      tabIndex={-1}
      onKeyDown={(event) => {
        onKeyDown?.(event)
        handleCanvasKey(event, { live, details, removes: !readOnly && deleteKeyCode !== null })
      }}
      onContextMenuCapture={(event) => {
        live.lastPointer = { x: event.clientX, y: event.clientY }
        onContextMenuCapture?.(event)
      }}
      style={{ ...CANVAS_THEME, ...style }}
      ref={ref}
    >
      <CanvasLayers
        {...{ live, slots, folds, details, labelLayout, edgeLabels, minimap, chrome, fitView, fitViewOptions }}
        background={{ variant: backgroundVariant, color: backgroundColor }}
        markers={registry.markers()}
        wasRemembered={remembered !== undefined}
        hasAllBoxes={drawnBoxes >= nodes.length}
      />
    </ReactFlow>
  )
  return (
    <CanvasSurroundings
      live={live}
      moves={moves}
      density={density}
      foldable={folds.state.foldable}
      foldControls={folds.controls}
      arrowheads={arrowheads}
      labelLayout={labelLayout}
      selfLinked={selfLinked}
    >
      {Menu ? (
        <Menu
          label={menuLabel}
          resolveSections={(element) => {
            const target = resolveMenuTarget(element, live)
            return target ? graphMenuSections(target, live, details, readOnly) : []
          }}
          headingOf={(element) => menuHeading(resolveMenuTarget(element, live), details)}
        >
          {canvas}
        </Menu>
      ) : (
        canvas
      )}
      {slots.contextMenu}
      {slots.addStepPicker}
    </CanvasSurroundings>
  )
}

/** Lines back to their own box aren't drawn. The boxes say it themselves. */
function withoutSelfLinks(edges: readonly Edge[]) {
  const isSelfLink = ({ source, target }: Edge) => source === target
  return {
    drawn: edges.some(isSelfLink) ? edges.filter((edge) => !isSelfLink(edge)) : edges,
    selfLinked: new Set(edges.filter(isSelfLink).map(({ source }) => source)),
  }
}
