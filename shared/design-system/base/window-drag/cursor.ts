import { globalSlot } from '@quendal/kit/global-slot'
import type { ResizeEdge } from './rects'

/** `window-drag.css` has a rule for each. */
export const DRAG_CURSORS = [
  'grabbing',
  'move',
  'col-resize',
  'row-resize',
  'ew-resize',
  'ns-resize',
  'nwse-resize',
  'nesw-resize',
] as const

export type DragCursor = (typeof DRAG_CURSORS)[number]

export const RESIZE_EDGE_CURSOR: Readonly<Record<ResizeEdge, DragCursor>> = {
  e: 'ew-resize',
  w: 'ew-resize',
  n: 'ns-resize',
  s: 'ns-resize',
  se: 'nwse-resize',
  nw: 'nwse-resize',
  ne: 'nesw-resize',
  sw: 'nesw-resize',
}

const cursors = globalSlot('quendal.design-system.drag-cursor-holds', () => ({
  nextId: 0,
  holds: [] as { readonly id: number; readonly cursor: DragCursor }[],
}))

function showNewest(): void {
  const newest = cursors.holds.at(-1)
  if (newest) document.documentElement.dataset.dragging = newest.cursor
  else delete document.documentElement.dataset.dragging
}

/** Shows the cursor on the whole page until the answered function is called. */
export function holdDragCursor(cursor: DragCursor = 'grabbing'): () => void {
  const id = cursors.nextId++
  cursors.holds.push({ id, cursor })
  showNewest()
  return () => {
    cursors.holds = cursors.holds.filter((hold) => hold.id !== id)
    showNewest()
  }
}
