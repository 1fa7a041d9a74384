import { OrvekDataTable } from '@quendal/data-table/board/data-table'
import { useAutomaticAddressId } from '@quendal/data-table/model/address/use-address-id'
import { useTableUrlState } from '@quendal/data-table/model/address/use-table-url-state'
import { isFiltered } from '@quendal/data-table/model/rows/use-table-query'
import { Button } from '@quendal/design-system/control-button'
import { type SyntheticEvent, useMemo, useState } from 'react'
import { listFactsOf } from '../rows/list-facts'
import { useColumns } from '../rows/use-sources'
import { isArchived, RestoreButton } from './archived'
import type { RowsTableProps, TableRow } from './rows-table'
import { type RowsColumn, tableColumnsFor } from './table-columns'
import { useSearchedRows } from './use-searched-rows'
import { rowTitleOf } from './value-text'

const idOf = ({ _id }: TableRow) => _id

/** The parts of the table that search, sort, filter, select and save rows. */
const TOOLS = 'thead, [data-orvek-table-toolbar]'

/** The data table over rows that come page after page. What people ask of it outlasts a reload, in the page's address. */
export function RowsDataTable({ source, rows: shownRows, columns: specs, onOpen, empty, status }: RowsTableProps) {
  const { columns } = useColumns(source)
  const list = listFactsOf(shownRows)
  const addressId = useAutomaticAddressId(source)
  const { state, onStateChange } = useTableUrlState({ tableId: addressId })
  // The choices of a filter and an exported file need all rows, and not only those that have been read.
  const [usesTools, setUsesTools] = useState(false)
  const searched = useSearchedRows(source, shownRows, usesTools || isFiltered(state) || state.sort !== null)
  const { rows, total } = searched
  const noteTools = ({ target }: SyntheticEvent) => {
    if (target instanceof Element && target.closest(TOOLS)) setUsesTools(true)
  }

  const tableColumns = useMemo(() => {
    const shown = tableColumnsFor(specs ?? columns.map(({ key }) => key), columns, rows)
    if (!rows.some(isArchived)) return shown
    const titleColumn = columns.find(({ title }) => title)
    const archived: RowsColumn<TableRow> = {
      field: '_archived_at',
      label: 'Archived',
      filter: false,
      cell: (row) =>
        isArchived(row) && <RestoreButton source={source} id={row._id} title={rowTitleOf(row, titleColumn)} />,
    }
    return [...shown, ...tableColumnsFor([archived], columns, rows)]
  }, [specs, columns, rows, source])

  const hasFailed = status === 'error' && rows.length === 0
  const retry = list && (() => list.refresh())
  return (
    <div className="contents" onPointerDownCapture={noteTools} onKeyDownCapture={noteTools}>
      <OrvekDataTable<TableRow>
        tableId={source}
        query={{
          mode: 'controlled-append',
          state,
          onStateChange,
          pagination: {
            rows,
            hasNextPage: searched.hasMore,
            isFetchingNextPage: searched.isLoadingMore,
            totalItems: total,
            error: searched.error,
            loadNextPage: searched.loadMore,
          },
        }}
        coverage={{ total, loaded: rows.length }}
        columns={tableColumns}
        getRowId={idOf}
        columnWidths="share"
        detail={{ enabled: false }}
        {...(onOpen
          ? {
              onRowOpen: (row) => {
                if (!isArchived(row)) onOpen(row)
              },
            }
          : { rowClick: 'none' })}
        {...(list?.error && !hasFailed && { read: { status: 'error', error: list.error, onRetry: retry } })}
        emptyState={
          hasFailed
            ? {
                title: "These rows couldn't be loaded",
                description: list?.error?.message,
                action: retry && <Button onClick={retry}>Try again</Button>,
              }
            : { title: empty ?? 'Nothing here yet' }
        }
      />
    </div>
  )
}
