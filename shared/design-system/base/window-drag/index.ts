export { DRAG_CURSORS, type DragCursor, holdDragCursor, RESIZE_EDGE_CURSOR } from './cursor'
export { type DragDelta, type PointerDrag, type PointerDragOptions, startPointerDrag } from './pointer-drag'
export {
  type ClampOptions,
  clampRectToViewport,
  type Rect,
  type ResizeEdge,
  type ResizeLimits,
  readViewport,
  resizeRect,
  type Viewport,
} from './rects'
export { DRAG_IGNORE_SELECTOR, type DragGesture, type DragMoveOptions, useDragMove } from './use-drag-move'
