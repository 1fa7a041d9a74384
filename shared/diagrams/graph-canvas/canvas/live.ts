import type { Point } from '@quendal/diagrams/layouts/graph'
import type { ReactFlowInstance } from '@xyflow/react'
import type { ToolbarGroup } from '../tools/toolbar'

/** One mounted canvas, as its menus and tools reach it. */
export interface CanvasLive {
  /** Missing until the canvas has drawn for the first time, as are those that need it. */
  flow?: ReactFlowInstance
  element?: HTMLElement
  /** Selects exactly these. */
  select?: (nodeIds: readonly string[], edgeIds: readonly string[]) => void
  /** Brings a box into view. */
  show?: (nodeId: string) => void
  /** Where on the screen the last right press was. */
  lastPointer?: Point
  /** The tools that it shows. */
  groups: readonly ToolbarGroup[]
  /** Missing where it has no zoom controls. */
  fit?: () => void
  /** What `fit` does next: once the graph is fitted, it leads back. */
  fitLabel?: string
}
