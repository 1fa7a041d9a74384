/*
 * Draws the contents of one cell from a row, a column and the row's edits, which the parent gets
 * from useRowEdits and passes down. Content lays edits.values over the row and then chooses
 * between the host's buttons, an editor, a link and the bare display. The buttons come first and
 * end the choice, so a column with customActions is never edited or linked here.
 */
import { withValues } from '@quendal/data-table/model/editing/edited-values'
import { editedValue, fieldKeyOf } from '@quendal/data-table/model/editing/field-key'
import { useStored } from '@quendal/data-table/model/live/stores'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { cellEditType } from '@quendal/data-table/rules/paste/typed-cell'
import { CellEditor } from '@quendal/data-table/table/editing/cell-editor'
import { HostedRowActions } from '@quendal/data-table/table/row-actions/row-action-cell'
import { useRowBasis } from '@quendal/data-table/table/rows/row-basis'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { memo, useMemo } from 'react'
import { TableCellDisplay } from './cell-display'
import { CellLink } from './cell-link'

type Values = Readonly<Record<string, unknown>>

export interface RowEdits {
  /** What waits to be saved. */
  readonly pending: Values | undefined
  /** With what was saved, and hasn't come with the row yet. */
  readonly values: Values | undefined
}

export function useRowEdits(rowId: string): RowEdits {
  const { edits, keptEdits } = useRowBasis()
  const pending = useStored(edits, (rows) => rows.get(rowId))
  const kept = useStored(keptEdits, (rows) => rows.get(rowId))
  // Pending edits win over kept ones: kept {name: "A", city: "X"} with pending {name: "B"} gives
  // {name: "B", city: "X"}. The memo returns the same object until either changes. Without it
  // CellContent, memoized on its props, would be drawn anew whenever its parent is.
  return useMemo(
    () => ({ pending, values: kept && pending ? { ...kept, ...pending } : (pending ?? kept) }),
    [pending, kept],
  )
}

interface CellContentProps<Row> {
  row: Row
  rowId: string
  column: TableColumn<Row>
  /** Among the rows of the page. */
  index: number
  edits: RowEdits
}

/** The host's own buttons. */
function CustomActions<Row>({ row, rowId, column }: Pick<CellContentProps<Row>, 'row' | 'rowId' | 'column'>) {
  const { handlers } = useRowBasis<Row>()
  const controls = handlers.current.buildRecordControls(row)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the presses of its buttons from the row.
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys don't press the row.
    <div
      data-orvek-table-custom-actions=""
      data-orvek-cell-control=""
      className="inline-flex items-center justify-end gap-0.5"
      onClick={stopPropagation}
    >
      <HostedRowActions row={row} rowId={rowId} controls={controls} columnId={columnId(column)}>
        {column.customActions?.(row, controls)}
      </HostedRowActions>
    </div>
  )
}

function Content<Row>({ row, rowId, column, index, edits }: CellContentProps<Row>) {
  const { isEditable, cellLines } = useRowBasis<Row>()
  const shown = withValues(row, edits.values)
  if (column.customActions) {
    return (
      <HostBoundary what={`buttons of the column "${columnId(column)}"`} part={row}>
        <CustomActions row={shown} rowId={rowId} column={column} />
      </HostBoundary>
    )
  }
  const value = editedValue(row, column, edits.values)
  const isSmall = cellLines !== 'natural'
  const display = <TableCellDisplay row={shown} column={column} index={index} value={value} isSmall={isSmall} />
  // A host's href function may throw or return null. Both become undefined before safeHref, so a
  // failing link doesn't take the value down with it.
  const href = safeHref(nullIfThrown(() => column.href?.(row)) ?? undefined)
  // Without a type the cell is read-only: either the table isn't editable or cellEditType finds
  // none for this column and row.
  const type = isEditable ? cellEditType(column, shown) : undefined
  if (type) {
    // Only pending edits make a cell dirty, not saved ones that are still in values. hasOwn also
    // finds a field whose new value is undefined.
    const isDirty = edits.pending !== undefined && Object.hasOwn(edits.pending, fieldKeyOf(column))
    return <CellEditor {...{ row: shown, rowId, column, type, value, display, href, isDirty }} />
  }
  return href ? <CellLink href={href}>{display}</CellLink> : display
}

/** What a cell holds: its value, its link, its editor or its buttons. */
export const CellContent = memo(Content) as typeof Content
