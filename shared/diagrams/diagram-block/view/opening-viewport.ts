// Where a diagram is first seen.
import {
  isVerticalPresentation,
  READABLE_ZOOM as LEAST_READABLE_ZOOM,
  sideRankBounds,
  verticalReadableViewport,
} from '@quendal/rich-content/canvas/fit'
import type { CanvasPresentation } from '@quendal/rich-content/canvas/presentation'
import type { Edge, Node, Viewport } from '@xyflow/react'
import { isUnder } from '../../graph-canvas/fit/fit-padding'
import { verticalFromSideways } from '../../layouts/diagram-layout'
import type { Box, Size } from '../../layouts/graph'
import { boundsOf, READABLE_ZOOM } from '../../layouts/measures'
import { absoluteBox, nodesById } from '../../layouts/node-facts'
import { horizontalFit, needsReadableOpening } from '../../layouts/viewports'
import { sideOf } from '../faces/line-shape'

interface FirstColumn {
  readonly firstColumn: Box
  readonly from: 'left' | 'right'
}

interface OpeningFacts extends Size {
  /** Of all that the diagram draws. */
  readonly bounds: Box
  /** The view that shows all of it. */
  readonly contained: Viewport
  /** The canvas around; null outside of any. */
  readonly presentation: CanvasPresentation | null
  readonly minZoom: number
  /** On each side, as a part of the frame. */
  readonly padding: number
  /** A diagram too large to be read whole opens at its beginning. */
  readonly readableOpening: boolean
  /** Of the boxes that it begins with. */
  readonly firstRank: Box | undefined
  /** Of a diagram that flows sideways. */
  readonly sideways: FirstColumn | undefined
  readonly workspace: boolean
}

const INSET = 12
const NARROW = 640
const LARGEST_ZOOM = 2
const MOST_LIFT = 4

const between = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/** Along one side of the frame: what fits stands in the middle, anything longer begins with its start. */
function startAt(start: number, length: number, frame: number, zoom: number, fromEnd = false): number {
  if (length * zoom <= frame - 2 * INSET) return (frame - length * zoom) / 2 - start * zoom
  return fromEnd ? frame - INSET - (start + length) * zoom : INSET - start * zoom
}

function atFirstColumn({ bounds, width, height }: OpeningFacts, { firstColumn, from }: FirstColumn): Viewport {
  const zoom = READABLE_ZOOM
  const fitsHeight = bounds.height * zoom <= height - 2 * INSET
  const [y, tall] = fitsHeight ? [bounds.y, bounds.height] : [firstColumn.y, firstColumn.height]
  return {
    zoom,
    x: startAt(bounds.x, bounds.width, width, zoom, from === 'right'),
    y: startAt(y, tall, height, zoom),
  }
}

function atFirstRank({ bounds, width, height }: OpeningFacts, rank: Box): Viewport {
  const { zoom, x } = horizontalFit(rank.x, rank.x + rank.width, width)
  const fitsWidth = bounds.width * zoom <= width - 2 * INSET
  // A diagram that flows upwards begins at its bottom.
  const isAtBottom = rank.y + rank.height / 2 > bounds.y + bounds.height / 2
  return {
    zoom,
    x: fitsWidth ? startAt(bounds.x, bounds.width, width, zoom) : x,
    y: startAt(bounds.y, bounds.height, height, zoom, isAtBottom),
  }
}

/** In a narrow frame a wide diagram would be a thin strip: it fills the height instead. */
function lifted(facts: OpeningFacts): Viewport | undefined {
  const { bounds, width, height, contained, presentation, minZoom, padding, readableOpening, workspace } = facts
  const isReadable = readableOpening && !needsReadableOpening(bounds, { width, height })
  const isNarrow = width > 0 && width < NARROW && bounds.height > 0
  if (!isNarrow || workspace || isVerticalPresentation(presentation) || isReadable) return undefined
  const byHeight = between((height * (1 - 2 * padding)) / bounds.height, minZoom, LARGEST_ZOOM)
  if (byHeight <= contained.zoom) return undefined
  const zoom = Math.min(byHeight, contained.zoom * MOST_LIFT, LARGEST_ZOOM)
  return {
    zoom,
    x: width / 2 - (bounds.x + bounds.width / 2) * zoom,
    y: height / 2 - (bounds.y + bounds.height / 2) * zoom,
  }
}

export function openingViewport(facts: OpeningFacts): Viewport {
  const { bounds, width, height, contained, presentation, minZoom, padding, firstRank, sideways } = facts
  if (facts.readableOpening && firstRank && needsReadableOpening(bounds, { width, height })) {
    // Slightly smaller words are better than a last box that is cut off.
    if (contained.zoom >= LEAST_READABLE_ZOOM) return contained
    return sideways ? atFirstColumn(facts, sideways) : atFirstRank(facts, firstRank)
  }
  const upright = verticalReadableViewport({
    ...{ presentation, bounds, firstRank, width, height, minZoom, padding },
    maxZoom: LARGEST_ZOOM,
    containedZoom: contained.zoom,
  })
  return upright ?? lifted(facts) ?? contained
}

/** The steps by which a view may move, and how far. */
const STEP = 4
const FURTHEST = 72

/** The view, moved a little up or down where boxes would else lie under the tools at the bottom. `top` is where it begins. */
export function clearOfCorners(view: Viewport, boxes: readonly Box[], corners: readonly Box[], top: number): Viewport {
  const start = boundsOf(boxes).y * view.zoom + view.y
  const steps = Array.from({ length: FURTHEST / STEP }, (_, index) => (index + 1) * STEP)
  const moves = [0, ...steps.flatMap((step) => (start - step >= top ? [step, -step] : [step]))]
  const isClear = (move: number) => {
    const moved = { ...view, y: view.y + move }
    return !boxes.some((box) => corners.some((corner) => isUnder(box, moved, corner)))
  }
  const move = moves.find(isClear)
  return move ? { ...view, y: view.y + move } : view
}

const DIRECTIONS = { right: 'LR', left: 'RL', bottom: 'TB', top: 'BT' } as const

/** The boxes in which a sideways diagram begins. Nothing for one that flows up or down. */
export function sidewaysFirstColumn(
  nodes: readonly Node[],
  edges: readonly Edge[],
  diagramDirection: string,
): FirstColumn | undefined {
  const outside = nodes.filter(({ parentId, hidden }) => !parentId && !hidden)
  const side = outside.find(({ sourcePosition }) => sourcePosition)?.sourcePosition
  const direction = verticalFromSideways(outside, edges, side ? DIRECTIONS[sideOf(side)] : diagramDirection)
  if (direction !== 'LR' && direction !== 'RL') return undefined
  const from = direction === 'LR' ? 'left' : 'right'
  const byId = nodesById(outside)
  const measured = outside.filter((node) => node.measured?.width && node.measured.height)
  const firstColumn = sideRankBounds(
    measured.map((node) => absoluteBox(node, byId)),
    from,
  )
  return firstColumn ? { firstColumn, from } : undefined
}
