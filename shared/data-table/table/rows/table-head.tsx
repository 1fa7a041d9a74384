import { ColumnHeader } from '@quendal/data-table/around/header/column-header'
import { columnId, columnLabel } from '@quendal/data-table/rules/columns/read-column'
import { useTable } from '@quendal/data-table/table/core/table-model'

export function TableHead() {
  const { columns, query, selection } = useTable()
  const { sort } = query.state
  return (
    <thead>
      <tr>
        {selection.settings && <th data-orvek-table-selection-column="" aria-label="Selection" />}
        {columns.shown.map((column) => {
          const id = columnId(column)
          const isSorted = sort?.id === id
          const first = column.defaultSortDirection ?? 'asc'
          return (
            <th
              key={id}
              data-orvek-table-column-id={id}
              data-orvek-header-column-id={id}
              aria-sort={isSorted ? (sort.direction === 'asc' ? 'ascending' : 'descending') : undefined}
              className="h-9 text-start"
            >
              <ColumnHeader
                label={column.header ?? columnLabel(column)}
                labelText={columnLabel(column)}
                sortable={column.sortable !== false}
                isSorted={isSorted}
                sortDirection={sort?.direction ?? first}
                labelSorts
                onHeaderSortClick={() => {
                  const direction = isSorted ? (sort.direction === 'asc' ? 'desc' : 'asc') : first
                  query.change({ sort: { id, direction } })
                }}
                onSortAsc={() => query.change({ sort: { id, direction: 'asc' } })}
                onSortDesc={() => query.change({ sort: { id, direction: 'desc' } })}
                onClearSort={() => query.change({ sort: null })}
              />
            </th>
          )
        })}
      </tr>
    </thead>
  )
}
