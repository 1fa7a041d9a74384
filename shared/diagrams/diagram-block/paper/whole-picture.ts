import { getViewportForBounds, type Viewport } from '@xyflow/react'
import type { Box, Size } from '../../layouts/graph'

const WHOLE = { width: 1200, height: 800, minZoom: 0, maxZoom: 2, padding: '4.5%' } as const
/** Smaller, the words of a box can't be read. */
const LEAST_ZOOM = 0.25
/** A larger picture takes more memory than a page has. */
const LONGEST_SIDE = 4000
const MARGIN = 40

/** How large the picture of a diagram is, and where the diagram stands in it. One with many boxes gets a larger picture. */
export function wholePicture(bounds: Box): Viewport & Size {
  const { width, height, minZoom, maxZoom, padding } = WHOLE
  const view = getViewportForBounds(bounds, width, height, minZoom, maxZoom, padding)
  const longest = Math.max(bounds.width, bounds.height)
  const zoom = Math.min(LEAST_ZOOM, (LONGEST_SIDE - 2 * MARGIN) / longest)
  if (view.zoom >= zoom) return { ...view, width, height }
  return {
    zoom,
    x: MARGIN - bounds.x * zoom,
    y: MARGIN - bounds.y * zoom,
    width: Math.ceil(bounds.width * zoom) + 2 * MARGIN,
    height: Math.ceil(bounds.height * zoom) + 2 * MARGIN,
  }
}
