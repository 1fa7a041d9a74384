/*
 * Draws one row of the column manager: a grip, a checkbox, the name and two move buttons. The row
 * holds no state; it reports each wish through its callbacks, and the list above changes the draft
 * and passes new props down. The grip is what can be dragged and the whole row is where it can be
 * dropped, both carrying the column's id and the same drag kind, by which the drop is recognised.
 */
import { useDraggable, useDroppable } from '@dnd-kit/core'
import { draggedColumn } from '@quendal/data-table/table/layout/drag/drag-kinds'
import { flag } from '@quendal/design-system/attributes'
import { Checkbox } from '@quendal/design-system/checkbox'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { ArrowDownGlyph, ArrowUpGlyph, GripVerticalGlyph } from '@quendal/icons/glyphs'

/** The handle by which a column is dragged to another place in the list. */
function ColumnManagerGrip({ id, label }: { id: string; label: string }) {
  // Only the pointer side of the drag is wired: the listeners go on the button, and it is kept out
  // of the tab order.
  const { setNodeRef, listeners } = useDraggable({
    id: `orvek-column-manager:${id}`,
    data: { orvekDragKind: 'column-manager', columnId: id },
  })
  return (
    <Button
      ref={setNodeRef}
      variant="quiet"
      size="sm"
      icon={<GripVerticalGlyph />}
      aria-label={`Reorder ${label}`}
      title={`Drag to reorder ${label}`}
      data-orvek-column-manager-grip=""
      className="cursor-grab touch-none active:cursor-grabbing"
      // The buttons beside it move the column by keys.
      tabIndex={-1}
      {...listeners}
    />
  )
}

interface ManagedColumnRowProps {
  id: string
  name: string
  /**
   * False also for a column that is in the details, so that its box is unchecked and checking it
   * asks for the column to be kept in the table.
   */
  isShown: boolean
  isInDetails: boolean
  canHide: boolean
  /**
   * When false, the grip and both buttons are missing and an empty span fills the grip's place,
   * but other columns can still be dropped on the row.
   */
  canMove: boolean
  /**
   * First and last refer to the rows listed, not to the full column order, and disable the button
   * that would lead past the end.
   */
  isFirst: boolean
  isLast: boolean
  onShownChange(isShown: boolean): void
  onMove(by: -1 | 1): void
}

export function ManagedColumnRow(props: ManagedColumnRowProps) {
  const { id, name, isShown, isInDetails, canHide, canMove, isFirst, isLast, onShownChange, onMove } = props
  // The id has another prefix than the grip's; the drop is matched by `columnId` in the data,
  // never by parsing this id.
  const { setNodeRef, isOver, active } = useDroppable({
    id: `orvek-column-manager-row:${id}`,
    data: { orvekDragKind: 'column-manager', columnId: id },
  })
  // Rows and heads are dragged in the same context, so being beneath something is not enough to
  // mark this row as a target.
  const isTarget = isOver && draggedColumn(active, 'column-manager') !== undefined
  return (
    <li
      ref={setNodeRef}
      data-drop={flag(isTarget)}
      className={cn(
        'flex min-w-0 items-center gap-1.5 rounded-md px-2 py-0.5',
        !isShown && 'text-muted-foreground',
        isTarget && 'shadow-[inset_0_2px_hsl(var(--primary))]',
      )}
    >
      {canMove ? <ColumnManagerGrip id={id} label={name} /> : <span className="w-7 shrink-0" />}
      <Checkbox
        checked={isShown}
        disabled={!canHide}
        aria-label={`${isShown ? 'Hide' : 'Show'} ${name}`}
        onCheckedChange={(checked) => onShownChange(checked === true)}
      />
      <span dir="auto" title={name} className="min-w-0 flex-1 truncate">
        {name}
      </span>
      {isInDetails && (
        <span
          data-orvek-column-in-details=""
          title="Too wide to fit. Shown in the row's details."
          className="shrink-0 text-caption"
        >
          In details
        </span>
      )}
      {canMove && (
        <>
          <Button
            variant="quiet"
            size="sm"
            icon={<ArrowUpGlyph />}
            aria-label={`Move ${name} earlier`}
            disabled={isFirst}
            onClick={() => onMove(-1)}
          />
          <Button
            variant="quiet"
            size="sm"
            icon={<ArrowDownGlyph />}
            aria-label={`Move ${name} later`}
            disabled={isLast}
            onClick={() => onMove(1)}
          />
        </>
      )}
    </li>
  )
}
