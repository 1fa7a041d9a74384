import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'

const ID = 'record_id'

/** The columns, and after them the one of the records' ids where the host names their kind. */
export function withRowTokenColumn<Row>({
  columns,
  rowToken,
  getRowId,
}: OrvekDataTableProps<Row>): readonly TableColumn<Row>[] {
  if (!rowToken || columns.some((column) => columnId(column) === ID)) return columns
  const { token, label = 'ID' } = rowToken
  return [...columns, { id: ID, header: label, accessorFn: getRowId, cellKind: 'fk', fk: { token, label } }]
}
