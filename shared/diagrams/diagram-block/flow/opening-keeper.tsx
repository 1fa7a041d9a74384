/*
 * Works out the viewport a diagram opens with, and fits it again while `isOurs` holds. `boxesOf`
 * gives the visible boxes in canvas coordinates, and `firstViewIn` fits them into the part of the
 * pane that the tools leave free. The component calls it through the fitting hook with whatever
 * the `seen` ref holds at that time, and keeps the present viewport when there is no answer.
 * Pinches take another path: they are reported to the owner first and then set directly.
 */
import { topRankBounds } from '@quendal/rich-content/canvas/fit'
import type { CanvasPresentation } from '@quendal/rich-content/canvas/presentation'
import {
  type Edge,
  getViewportForBounds,
  type Node,
  useReactFlow,
  useViewportStore,
  type Viewport,
} from '@xyflow/react'
import { type RefObject, useCallback } from 'react'
import { isFrameLike } from '../../graph-canvas/canvas/drawn'
import { CANVAS_SETTINGS } from '../../graph-canvas/canvas/settings'
import { readChrome } from '../../graph-canvas/fit/chrome-reading'
import { fitPadding } from '../../graph-canvas/fit/fit-padding'
import { TITLE_ROOM } from '../../graph-canvas/fit/use-graph-fit'
import type { Box } from '../../layouts/graph'
import { boundsOf } from '../../layouts/measures'
import { absoluteBox, nodesById } from '../../layouts/node-facts'
import { rootIds } from '../../layouts/viewports'
import { clearOfCorners, openingViewport, sidewaysFirstColumn } from '../view/opening-viewport'
import { usePinchZoom } from '../view/pinch-zoom'
import { useKeepViewportFitted } from '../view/use-keep-viewport-fitted'
import { foldButtonHeight } from './layout'

export interface SeenDiagram {
  readonly nodes: readonly Node[]
  readonly edges: readonly Edge[]
  /** Below these hangs a button with the number of boxes that are hidden. */
  readonly folded: readonly string[]
  readonly direction: string
  readonly presentation: CanvasPresentation | null
  readonly workspace: boolean
  readonly minZoom: number
  /** Nobody has moved, folded or arranged anything yet. */
  readonly isOurs: boolean
  /** The boxes stand where they are to stand. */
  readonly isArranged: boolean
}

/** On each side, as a part of the frame. */
const PADDING = 0.03

/** The boxes that are seen, counted from the canvas's corner. */
export function boxesOf(nodes: readonly Node[]): readonly (Box & { readonly id: string })[] {
  // Made of all nodes, before the hidden ones are filtered out, so that a parent can be looked up
  // whether it is hidden or not.
  const byId = nodesById(nodes)
  return nodes.filter(({ hidden }) => !hidden).map((node) => ({ id: node.id, ...absoluteBox(node, byId) }))
}

/** How the diagram opens in that element, clear of the tools. */
export function firstViewIn(pane: Element, diagram: SeenDiagram): Viewport | undefined {
  const { nodes, edges, folded, direction, presentation, workspace, minZoom } = diagram
  // The fold button hangs below its box and has to be in view too, so a folded box counts as
  // taller: at a text scale of 1, a height of 80 becomes 102.
  const boxes = boxesOf(nodes).map((box) =>
    folded.includes(box.id) ? { ...box, height: box.height + foldButtonHeight() } : box,
  )
  const chrome = readChrome(pane)
  const { top, right, bottom, left } = fitPadding({
    ...{ pane: { width: pane.clientWidth, height: pane.clientHeight }, chrome },
    ...{ boxes, minZoom, maxZoom: 1, margin: 0 },
    extraTop: nodes.some(isFrameLike) ? TITLE_ROOM : 0,
  })
  // What the tools leave free: a pane 1000 wide with 20 on the left and 60 on the right leaves
  // 920.
  const width = pane.clientWidth - left - right
  const height = pane.clientHeight - top - bottom
  // Without room or boxes no zoom can be worked out. The keeper below answers undefined with the
  // viewport as it stands.
  if (width <= 0 || height <= 0 || boxes.length === 0) return undefined
  const bounds = boundsOf(boxes)
  // Roots are looked for only among visible boxes that lie in no group.
  const outside = nodes.filter(({ parentId, hidden }) => !parentId && !hidden)
  const roots = new Set(rootIds(outside, edges))
  const starts = boxes.filter(({ id }) => roots.has(id))
  // An upward flow starts at the bottom, where a search for the top rank would find its end
  // instead, so the bounds of all roots are taken. Where no root is found, the top rank of all
  // boxes is used, for `BT` too.
  const firstRank =
    direction === 'BT' && starts.length > 0 ? boundsOf(starts) : topRankBounds(starts.length > 0 ? starts : boxes)
  // `contained` is the view that fits everything, with a zoom between `minZoom` and 1, so a small
  // diagram is never enlarged. Its padding is the same 0.03, written as 3%.
  const { x, y, zoom } = openingViewport({
    ...{ bounds, width, height, presentation, minZoom, workspace },
    contained: getViewportForBounds(bounds, width, height, minZoom, 1, `${PADDING * 100}%`),
    padding: PADDING,
    readableOpening: true,
    firstRank: firstRank ?? undefined,
    sideways: sidewaysFirstColumn(nodes, edges, direction),
  })
  // The view was worked out as if the free area began at 0, so the room on the left and top is
  // added back: an x of 10 with 20 on the left becomes 30. The zoom stays.
  return clearOfCorners({ x: x + left, y: y + top, zoom }, boxes, chrome.corners, top)
}

interface OpeningKeeperProps {
  readonly seen: RefObject<SeenDiagram | undefined>
  readonly pane: RefObject<HTMLElement | null>
  readonly isOurs: boolean
  readonly nodes: readonly Node[]
  /** Two fingers zoom, and one scrolls the page. */
  readonly pinches: boolean
  /** A person has moved the view. */
  onPinched(): void
}

/** Opens the view again when the frame changes. It stands within the canvas, and draws nothing. */
export function OpeningKeeper({ seen, pane, isOurs, nodes, pinches, onPinched }: OpeningKeeperProps) {
  const flow = useReactFlow()
  // Width and height are selected one by one, so panning and zooming alone don't render this
  // component again.
  const width = useViewportStore((state) => state.width)
  const height = useViewportStore((state) => state.height)
  // Looked up at each call, since the pane's ref may still be empty while this renders.
  const canvas = () => pane.current?.querySelector('.react-flow') ?? undefined
  useKeepViewportFitted({
    enabled: isOurs,
    width,
    height,
    nodesVersion: nodes,
    depsVersion: isOurs,
    readBounds: () => boundsOf(boxesOf(nodes)),
    viewportFor() {
      const element = canvas()
      return (element && seen.current && firstViewIn(element, seen.current)) ?? flow.getViewport()
    },
    apply: (viewport) => flow.setViewport(viewport),
  })
  const setViewport = useCallback(
    (viewport: Viewport) => {
      // The fitting is enabled by `isOurs`, so the owner has to hear of the pinch. Otherwise the
      // next change of size could put the fitted view back over the pinched one.
      onPinched()
      flow.setViewport(viewport)
    },
    [flow, onPinched],
  )
  const { minZoom, maxZoom } = CANVAS_SETTINGS
  usePinchZoom(pane, pinches, { getViewport: flow.getViewport, setViewport, minZoom, maxZoom })
  return null
}
