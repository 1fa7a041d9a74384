/*
 * Draws the grip by which a row is dragged, and registers it with dnd-kit. Whether it is off and
 * what it is called come from the stored offers, asked for this row. The drag carries its kind and
 * the row id as data, from which `RowMoves` learns what is moving.
 */
import { useDraggable } from '@dnd-kit/core'
import { useStored } from '@quendal/data-table/model/live/stores'
import { useRowBasis } from '@quendal/data-table/table/rows/row-basis'
import { cn } from '@quendal/design-system/cn'
import { GripVerticalGlyph } from '@quendal/icons/glyphs'

interface RowMoveHandleProps<Row> {
  id: string
  row: Row
}

/**
 * `RowMoves` compares this with the kind in the drag's data and passes over drags of another kind.
 */
export const ROW_DRAG = 'row'

/** Moves the row in the tree of rows. */
export function RowMoveHandle<Row>({ id, row }: RowMoveHandleProps<Row>) {
  const { offers } = useRowBasis<Row>()
  const { moveOf } = useStored(offers, (all) => all)
  const { label, isOff } = moveOf(row)
  // The row id travels in `data`, so nobody has to cut it out of the prefixed drag id.
  const { setNodeRef, listeners } = useDraggable({
    id: `orvek-row:${id}`,
    data: { orvekDragKind: ROW_DRAG, rowId: id },
    disabled: isOff,
  })
  return (
    <button
      ref={setNodeRef}
      type="button"
      disabled={isOff}
      aria-label={`Move ${label}`}
      title="Drag to move"
      data-orvek-row-move-handle=""
      className={cn(
        'focus-ring grid size-11 shrink-0 touch-none place-items-center rounded-xs text-muted-foreground sm:h-7 sm:w-4',
        isOff ? 'cursor-default opacity-40' : 'cursor-grab active:cursor-grabbing',
      )}
      {...listeners}
      onClick={(event) => event.stopPropagation()}
    >
      <GripVerticalGlyph className="size-3.5" />
    </button>
  )
}
