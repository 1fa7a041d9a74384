import { editedValue, fieldKeyOf } from '@quendal/data-table/model/editing/field-key'
import { useTable } from '@quendal/data-table/model/table-model'
import { useTableCopy } from '@quendal/data-table/model/use-table-copy'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, hasAccessor } from '@quendal/data-table/rules/columns/read-column'
import { isEmptyValue } from '@quendal/data-table/rules/values/empty-value'
import { TableCellDisplay } from '@quendal/data-table/table/cells/cell-display'
import { CellLink } from '@quendal/data-table/table/cells/cell-link'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { humanizeLabel } from '@quendal/kit/format'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { type InspectedField, RowInspector } from './row-inspector'

const labelOf = <Row,>(column: TableColumn<Row>) =>
  column.label ?? (typeof column.header === 'string' && column.header ? column.header : humanizeLabel(columnId(column)))

/** The field as its column shows it. */
function fieldOf<Row>(column: TableColumn<Row>, row: Row, index: number): InspectedField {
  const value = editedValue(row, column, undefined)
  const href = safeHref(nullIfThrown(() => column.href?.(row)) ?? undefined)
  const display = <TableCellDisplay row={row} column={column} index={index} value={value} />
  return {
    key: fieldKeyOf(column),
    label: labelOf(column),
    // A host's own cell may draw what the column's value doesn't say.
    ...(hasAccessor(column) && !(column.cell && isEmptyValue(value)) && { value }),
    render: () => (href ? <CellLink href={href}>{display}</CellLink> : display),
  }
}

interface ColumnFieldsProps<Row> {
  /** With the changes that aren't saved yet. */
  row: Row
  index: number
  /** Only the columns that found no room. */
  isFoldedOnly?: boolean
}

/** The fields of a row in the words and formats of the table's columns. */
export function ColumnFields<Row>({ row, index, isFoldedOnly = false }: ColumnFieldsProps<Row>) {
  const table = useTable<Row>()
  const { settings, columns } = table
  const copy = useTableCopy(table)
  const { spec } = copy ?? {}
  const wanted = (isFoldedOnly ? columns.folded : columns.order).flatMap((id) => columns.byId.get(id) ?? [])
  const fields = wanted.filter((column) => !column.customActions).map((column) => fieldOf(column, row, index))
  return (
    <RowInspector
      row={row}
      fields={fields}
      fieldCopy={settings.copy !== false}
      recordKind={spec?.rowKind ?? 'record'}
      recordLabel={spec?.label ?? 'Record'}
      location={spec?.location ?? 'Table'}
      tokenForField={settings.detail?.tokenForField}
      labelForField={(key) => {
        const column = columns.all.find((other) => fieldKeyOf(other) === key)
        return column && labelOf(column)
      }}
    />
  )
}

/** Below what a host draws of a row: what the table itself had no room for. */
export function FoldedFields<Row>(props: Pick<ColumnFieldsProps<Row>, 'row' | 'index'>) {
  const { columns } = useTable<Row>()
  if (columns.folded.length === 0) return null
  return (
    <section data-orvek-table-folded-fields="" className="border-t pt-2">
      <ColumnFields {...props} isFoldedOnly />
    </section>
  )
}
