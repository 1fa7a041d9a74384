import { useDroppable } from '@dnd-kit/core'

/** Lies over the head of a column, and takes other heads that are dragged there. */
export function HeaderDropTarget({ columnId, disabled }: { columnId: string; disabled?: boolean }) {
  const { setNodeRef } = useDroppable({
    id: `orvek-column-drop:${columnId}`,
    data: { orvekDragKind: 'column-header', columnId },
    disabled,
  })
  return <span ref={setNodeRef} aria-hidden className="pointer-events-none absolute inset-0" />
}
