import { useDndContext } from '@dnd-kit/core'
import { useEffect } from 'react'
import { type DragCursor, holdDragCursor } from '../window-drag/cursor'

/** Inside a `DndContext`: shows the cursor on the whole page while something is dragged. */
export function DragCursorMonitor({ cursor = 'grabbing' }: { cursor?: DragCursor }): null {
  const dragging = useDndContext().active !== null
  useEffect(() => (dragging ? holdDragCursor(cursor) : undefined), [dragging, cursor])
  return null
}
