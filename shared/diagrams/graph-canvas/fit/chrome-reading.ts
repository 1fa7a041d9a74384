// What the tools over a canvas, and panels beside it, leave of it.
import type { Box } from '@quendal/diagrams/layouts/graph'

/** All in pixels of the window. */
export interface ChromeBoxes {
  readonly canvas: Box
  readonly topBars: readonly Box[]
  readonly sidePanels: readonly Box[]
  readonly bottom: readonly BottomBox[]
}

interface BottomBox extends Box {
  /** The corner with legend and minimap, which can be taller than wide. */
  readonly isCorner: boolean
}

export interface Insets {
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly left: number
}

export interface ChromeReading {
  /** What all tools take. */
  readonly insets: Insets
  /** What is taken without the tools at the bottom. */
  readonly open: Insets
  /** The tools at the bottom, counted from the canvas's corner. */
  readonly corners: readonly Box[]
}

const CORNER = '[data-graph-corner]'
export const BOTTOM_CORNERS = `[data-graph-zoom], ${CORNER}, [data-graph-minimap]:not(${CORNER} *)`
const BOTTOM_TOOLS = `${BOTTOM_CORNERS}, [data-graph-bottom-bar]`

/** A panel counts as beside the middle when it reaches over it by no more than this. */
const TOLERANCE = 1

const NO_INSETS: Insets = { top: 0, right: 0, bottom: 0, left: 0 }

export const screenBox = (element: Element): Box => {
  const { x, y, width, height } = element.getBoundingClientRect()
  return { x, y, width, height }
}

function chromeBoxes(canvas: Element): ChromeBoxes {
  const boxesOf = (root: ParentNode, selector: string) => [...root.querySelectorAll(selector)].map(screenBox)
  return {
    canvas: screenBox(canvas),
    topBars: boxesOf(canvas, '[data-graph-toolbar]'),
    sidePanels: boxesOf(canvas.ownerDocument, '[data-graph-side-panel]'),
    bottom: [...canvas.querySelectorAll(BOTTOM_TOOLS)].map((element) => ({
      ...screenBox(element),
      isCorner: element.matches(CORNER),
    })),
  }
}

const hasSize = ({ width, height }: Box) => width > 0 && height > 0
const rightOf = ({ x, width }: Box) => x + width
const bottomOf = ({ y, height }: Box) => y + height
const overlaps = (one: Box, other: Box) =>
  one.x < rightOf(other) && other.x < rightOf(one) && one.y < bottomOf(other) && other.y < bottomOf(one)

/** The part of the canvas that neither bars on top nor panels at the sides cover. */
export function openAreaOf({ canvas, topBars, sidePanels }: ChromeBoxes): Box {
  let top = canvas.y
  let left = canvas.x
  let right = rightOf(canvas)
  const middle = canvas.y + canvas.height / 2
  const centre = canvas.x + canvas.width / 2
  for (const bar of topBars) {
    if (bar.height > 0 && bottomOf(bar) > top && bar.y < middle) top = bottomOf(bar)
  }
  for (const panel of sidePanels) {
    if (!hasSize(panel) || !overlaps(panel, canvas)) continue
    if (panel.x >= centre - TOLERANCE) right = Math.min(right, panel.x)
    else if (rightOf(panel) <= centre + TOLERANCE) left = Math.max(left, rightOf(panel))
  }
  const bottom = bottomOf(canvas)
  top = Math.min(top, bottom - 1)
  left = Math.min(left, right - 1)
  return { x: left, y: top, width: Math.max(1, right - left), height: Math.max(1, bottom - top) }
}

const rounded = ({ top, right, bottom, left }: Insets): Insets => ({
  top: Math.round(top),
  right: Math.round(right),
  bottom: Math.round(bottom),
  left: Math.round(left),
})

/** Whether the tool stands in the lower half. One that reaches further up would squeeze the graph into a strip. */
const isLow = (canvas: Box, tool: Box) => hasSize(tool) && tool.y >= canvas.y + canvas.height / 2

export function insetsOf(boxes: ChromeBoxes): Insets {
  const { canvas } = boxes
  const area = openAreaOf(boxes)
  let { top, right, bottom, left } = sidesAround(canvas, area)
  for (const tool of boxes.bottom) {
    if (!hasSize(tool)) continue
    const fromBottom = bottomOf(canvas) - tool.y
    const fromRight = rightOf(canvas) - tool.x
    const isRight = tool.x + tool.width / 2 >= canvas.x + canvas.width / 2
    if (tool.isCorner && isRight && fromRight < fromBottom) right = Math.max(right, fromRight)
    else if (isLow(canvas, tool)) bottom = Math.max(bottom, fromBottom)
  }
  const { width, height } = canvas
  if (top + bottom > height / 2 && top > height / 2) top = 0
  if (top + bottom > height / 2) bottom = 0
  if (left + right > width / 2) {
    left = 0
    right = 0
  }
  return rounded({ top, right, bottom, left })
}

const sidesAround = (canvas: Box, area: Box): Insets => ({
  top: area.y - canvas.y,
  right: rightOf(canvas) - rightOf(area),
  bottom: 0,
  left: area.x - canvas.x,
})

export function readingOf(boxes: ChromeBoxes): ChromeReading {
  const { canvas } = boxes
  const open = sidesAround(canvas, openAreaOf(boxes))
  const isNarrow = open.left + open.right > canvas.width / 2
  return {
    insets: insetsOf(boxes),
    open: rounded({
      top: open.top > canvas.height / 2 ? 0 : open.top,
      right: isNarrow ? 0 : open.right,
      bottom: 0,
      left: isNarrow ? 0 : open.left,
    }),
    corners: boxes.bottom
      .filter((tool) => isLow(canvas, tool))
      .map(({ x, y, width, height }) => ({
        x: Math.round(x - canvas.x),
        y: Math.round(y - canvas.y),
        width: Math.round(width),
        height: Math.round(height),
      })),
  }
}

/** The open part of the canvas in the window; all of the window without a canvas. */
export const openCanvasArea = (canvas: Element | null | undefined): Box =>
  canvas ? openAreaOf(chromeBoxes(canvas)) : { x: 0, y: 0, width: window.innerWidth, height: window.innerHeight }

export const chromeInsets = (canvas: Element | null | undefined): Insets =>
  canvas ? insetsOf(chromeBoxes(canvas)) : NO_INSETS

export const readChrome = (canvas: Element | null | undefined): ChromeReading =>
  canvas ? readingOf(chromeBoxes(canvas)) : { insets: NO_INSETS, open: NO_INSETS, corners: [] }
