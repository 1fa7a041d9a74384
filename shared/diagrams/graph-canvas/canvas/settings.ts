import type { ReactFlowProps } from '@xyflow/react'

export const CANVAS_SETTINGS = {
  minZoom: 0.1,
  maxZoom: 2.5,
  snapGrid: [16, 16],
  zIndexMode: 'auto',
  reconnectRadius: 16,
  nodeDragThreshold: 2,
  proOptions: { hideAttribution: true },
} satisfies ReactFlowProps

export const READ_ONLY = {
  nodesDraggable: false,
  nodesConnectable: false,
  edgesReconnectable: false,
} satisfies ReactFlowProps

/** The library lets presses pass through boxes and lines that do nothing, and a menu would open for what lies below. */
export const TAKES_PRESSES = { onNodeMouseEnter() {}, onEdgeClick() {} } satisfies ReactFlowProps

/** More boxes or lines at once would hold the page while they are drawn. */
export const BOXES_AT_ONCE = 40
export const LINES_AT_ONCE = 50
