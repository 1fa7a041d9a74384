import type { TableBase } from '@quendal/data-table/model/table-base'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'

/** The columns that a person sees while there is room, in order. */
export function wantedColumns<Row>(
  { columns, grouping }: Pick<TableBase<Row>, 'columns' | 'grouping'>,
  isPhone: boolean,
): readonly TableColumn<Row>[] {
  // Its value stands in the heads of the groups.
  const [grouped] = grouping.showsColumn ? [] : grouping.columnIds
  const wanted = columns.order.flatMap((id) => {
    const column = columns.byId.get(id)
    const isAway = !column || columns.hidden.has(id) || id === grouped || (isPhone && column.mobileHidden)
    return isAway ? [] : column
  })
  // A table without any column would be no table.
  return wanted.length > 0 ? wanted : columns.all.filter((column) => columnId(column) === grouped)
}
