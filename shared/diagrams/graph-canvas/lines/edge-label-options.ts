import type { Box } from '@quendal/diagrams/layouts/graph'
import type { Node } from '@xyflow/react'

/** How labels find their places. */
export interface EdgeLabelOptions {
  /** By how much labels are drawn larger than at zoom 1. */
  scale?(zoom: number): number
  /** Whether all labels show as dots. */
  foldAll?(zoom: number): boolean
  /** What of a box labels keep clear of; all of it where this is left out. */
  obstaclesOf?(node: Node, box: Box, zoom: number): readonly Box[]
}
