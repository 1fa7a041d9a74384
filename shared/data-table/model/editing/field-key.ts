import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { cellValue, columnId } from '@quendal/data-table/rules/columns/read-column'

/** Under which name the column's changes are stored and saved. */
export const fieldKeyOf = <Row>(column: TableColumn<Row>): string => column.accessorKey ?? columnId(column)

/** The cell's value with the changes of its row, which a column with a function of its own doesn't read. */
export function editedValue<Row>(
  row: Row,
  column: TableColumn<Row>,
  values: Readonly<Record<string, unknown>> | undefined,
): unknown {
  const key = fieldKeyOf(column)
  return values && Object.hasOwn(values, key) ? values[key] : cellValue(row, column)
}
