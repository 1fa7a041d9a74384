import type { Box, Size } from '@quendal/diagrams/layouts/graph'
import { boundsOf } from '@quendal/diagrams/layouts/measures'
import { getViewportForBounds, type Viewport } from '@xyflow/react'
import type { ChromeReading, Insets } from './chrome-reading'
import type { FitOptions } from './fit-options'

const DEFAULT_MARGIN = 0.08

interface Fit {
  readonly pane: Size
  readonly chrome: ChromeReading
  /** In pixels. */
  readonly margin: number
  /** What is to be seen, in units of the canvas. */
  readonly boxes: readonly Box[]
  readonly minZoom: number
  readonly maxZoom: number
  /** More room on top, in pixels. */
  readonly extraTop?: number
}

export const marginOf = ({ margin = DEFAULT_MARGIN, marginPx }: FitOptions, { width, height }: Size): number =>
  marginPx ?? Math.round(margin * Math.min(width, height))

const around = ({ top, right, bottom, left }: Insets, margin: number, extraTop: number): Insets => ({
  top: top + margin + extraTop,
  right: right + margin,
  bottom: bottom + margin,
  left: left + margin,
})

/** The view that shows these boxes within that padding. */
export function viewportFor(
  { pane, boxes, minZoom, maxZoom }: Omit<Fit, 'chrome' | 'margin'>,
  padding: Insets,
): Viewport {
  const { top, right, bottom, left } = padding
  // A bare number would be a part of the pane in one place and pixels in another.
  const inPixels = { top: `${top}px`, right: `${right}px`, bottom: `${bottom}px`, left: `${left}px` } as const
  return getViewportForBounds(boundsOf(boxes), pane.width, pane.height, minZoom, maxZoom, inPixels)
}

/** Whether the box lies under a tool in that view. */
export const isUnder = (box: Box, { x, y, zoom }: Viewport, corner: Box) =>
  box.x * zoom + x < corner.x + corner.width &&
  (box.x + box.width) * zoom + x > corner.x &&
  box.y * zoom + y < corner.y + corner.height &&
  (box.y + box.height) * zoom + y > corner.y

/** The graph uses the room beside the tools at the bottom, unless one of its boxes would then lie under them. */
export function fitPadding(fit: Fit): Insets {
  const { pane, chrome, margin, boxes, extraTop = 0 } = fit
  const full = around(chrome.insets, margin, extraTop)
  if (chrome.corners.length === 0 || boxes.length === 0 || pane.width <= 0 || pane.height <= 0) return full
  const open = around(chrome.open, margin, extraTop)
  const viewport = viewportFor(fit, open)
  return boxes.some((box) => chrome.corners.some((corner) => isUnder(box, viewport, corner))) ? full : open
}
