import type { Box, Link, Size } from '@quendal/diagrams/layouts/graph'
import { boundsOf, READABLE_ZOOM } from '@quendal/diagrams/layouts/measures'
import { firstRoot, horizontalFit, topLeftMost } from '@quendal/diagrams/layouts/viewports'
import type { Viewport } from '@xyflow/react'
import type { Insets } from './chrome-reading'

interface RowBox extends Box {
  readonly id: string
}

interface FittedGraph {
  readonly nodes: readonly RowBox[]
  readonly edges: readonly Link[]
  /** At which all of the graph is seen. */
  readonly zoom: number
  readonly container: Size
  readonly insets: Insets
  readonly leastReadableZoom?: number
}

/** A zoom that is this near counts as the same. */
const SAME_ZOOM = 0.005
const ROW_INSET = 12

/** The view that shows a graph's first row at a readable zoom; nothing where all of the graph can be read. */
export function firstRowViewport({
  nodes,
  edges,
  zoom: fitted,
  container,
  insets,
  leastReadableZoom,
}: FittedGraph): Viewport | undefined {
  const wanted = Math.max(READABLE_ZOOM, leastReadableZoom ?? 0)
  const width = container.width - insets.left - insets.right
  if (fitted <= 0 || fitted >= wanted - SAME_ZOOM || width <= 0 || container.height <= 0) return undefined
  const anchor = firstRoot(nodes, edges) ?? topLeftMost(nodes)
  if (!anchor) return undefined
  const row = boundsOf(nodes.filter(({ y, height }) => y < anchor.y + anchor.height && y + height > anchor.y))
  let { zoom, x } = horizontalFit(row.x, row.x + row.width, width, wanted)
  if (leastReadableZoom !== undefined && zoom < leastReadableZoom) {
    zoom = leastReadableZoom
    x = ROW_INSET - row.x * zoom
  }
  return { zoom, x: x + insets.left, y: insets.top + ROW_INSET - row.y * zoom }
}
