import { cn } from '@quendal/design-system/cn'
import { Textarea } from '@quendal/design-system/control-textarea'
import { memo, useLayoutEffect, useRef } from 'react'
import { RowActionsMenu } from '../editing/edit-menus'
import type { TableEditor } from '../editing/use-table-editing'
import { ALIGN_CLASSES, type ShownColumn } from './columns'
import { CellText } from './table-cell'

export interface RowEditing {
  /** The column whose field is to have the keyboard. */
  readonly focused: number | undefined
  type(column: number, text: string): void
}

interface TableRowProps {
  id: number
  /** The row's place among all rows of the table. */
  place: number
  cells: readonly string[]
  columns: readonly ShownColumn[]
  isStreaming: boolean
  /** Given to the row whose cells are being edited. */
  editing: RowEditing | undefined
  /** Given while the table is edited. */
  editorNow: (() => TableEditor) | undefined
  padding: string
  /** The row ends with an empty cell under the column that stands for the hidden ones. */
  hasEnd: boolean
  sticksFirst: boolean
}

const EmptyCell = () => (
  <span data-empty-cell="" role="img" aria-label="Empty cell" className="text-muted-foreground">
    —
  </span>
)

function CellEditor({
  row,
  column,
  text,
  editing,
}: {
  row: number
  column: number
  text: string
  editing: RowEditing
}) {
  const field = useRef<HTMLTextAreaElement>(null)
  const isWanted = editing.focused === column
  useLayoutEffect(() => {
    if (!isWanted) return
    field.current?.focus({ preventScroll: true })
    field.current?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  }, [isWanted])
  return (
    <Textarea
      ref={field}
      autoGrow
      minHeight={128}
      dir="auto"
      aria-label={`Row ${row + 1}, column ${column + 1}`}
      value={text}
      onChange={(event) => editing.type(column, event.currentTarget.value)}
      onFocus={(event) => event.currentTarget.select()}
    />
  )
}

/** One row. Thousands may stand there, so it is drawn anew only when something of its own has changed. */
export const TableRow = memo(function TableRow(props: TableRowProps) {
  const { id, place, cells, columns, isStreaming, editing, editorNow, padding, hasEnd, sticksFirst } = props
  return (
    <tr
      data-table-row={id}
      className={cn('border-border border-t align-top', editing ? 'bg-primary/5' : 'group/edit hover:bg-muted/50')}
    >
      {editorNow && (
        <td className="w-0 px-1 py-0.5">
          {!editing && (
            <button type="button" data-open-row="" className="sr-only focus:not-sr-only">
              Edit row
            </button>
          )}
          <RowActionsMenu rowId={id} editorNow={editorNow} />
        </td>
      )}
      {columns.map(({ index, label, align, className, style }, position) => {
        const text = cells[index] ?? ''
        return (
          <td
            key={index}
            dir="auto"
            data-cell="body"
            data-cell-row={place}
            data-cell-col={index}
            data-cell-label={label}
            style={style}
            className={cn(
              padding,
              'wrap-break-word',
              ALIGN_CLASSES[align],
              className,
              sticksFirst && position === 0 && 'sticky start-0 min-w-28 max-w-48 bg-card',
            )}
          >
            {editing ? (
              <CellEditor row={place} column={index} text={text} editing={editing} />
            ) : text === '' ? (
              <EmptyCell />
            ) : (
              <CellText text={text} isStreaming={isStreaming} />
            )}
          </td>
        )
      })}
      {hasEnd && <td />}
    </tr>
  )
})
