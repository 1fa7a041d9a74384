import { Button } from '@quendal/design-system/control-button'
import { RegionSkeleton } from '@quendal/design-system/empty-state/region-skeleton'
import { clientLazy } from '@quendal/kit/lazy'
import { useMemo } from 'react'
import { listFactsOf } from '../rows/list-facts'
import type { ReadStatus } from '../rows/read-state'
import { useColumns } from '../rows/use-sources'
import { isArchived, RestoreButton } from './archived'
import type { RowsDataTableProps } from './rows-data-table'
import { type RowsColumn, tableColumnsFor } from './table-columns'
import { type RowValues, rowTitleOf } from './value-text'

type Row = RowValues & { readonly _id: string }

export interface RowsTableProps {
  /** The alias of the source. */
  readonly source: string
  /** As `useRows` gave them: then the table also asks for those that have not come yet. */
  readonly rows: readonly Row[]
  /** All of the source's when absent. */
  readonly columns?: readonly (string | RowsColumn<Row>)[]
  readonly onOpen?: (row: Row) => unknown
  /** What stands in place of no rows. */
  readonly empty?: string
  readonly status?: ReadStatus
}

const Waiting = () => <RegionSkeleton shape="rows" count={5} />

const DataTable = clientLazy<RowsDataTableProps<Row>>(
  async () => (await import('./rows-data-table')).RowsDataTable<Row>,
  { loading: Waiting },
)

const idOf = ({ _id }: Row) => _id

/** Rows of a source in the data table: people sort, filter and search them there. */
export function RowsTable({ source, rows, columns: specs, onOpen, empty, status }: RowsTableProps) {
  const { columns, status: columnsStatus } = useColumns(source)
  const list = listFactsOf(rows)
  const tableColumns = useMemo(() => {
    const shown = tableColumnsFor(specs ?? columns.map(({ key }) => key), columns, rows)
    if (!rows.some(isArchived)) return shown
    const titleColumn = columns.find(({ title }) => title)
    const archived: RowsColumn<Row> = {
      field: '_archived_at',
      label: 'Archived',
      filter: false,
      cell: (row) =>
        isArchived(row) && <RestoreButton source={source} id={row._id} title={rowTitleOf(row, titleColumn)} />,
    }
    return [...shown, ...tableColumnsFor([archived], columns, rows)]
  }, [specs, columns, rows, source])

  if (status === 'loading' || columnsStatus === 'loading') return <Waiting />
  const hasFailed = status === 'error' && rows.length === 0
  const retry = list && (() => list.refresh())
  return (
    <DataTable
      source={source}
      pagination={{
        rows,
        hasNextPage: list?.hasMore ?? false,
        isFetchingNextPage: list?.loadingMore,
        totalItems: list?.total ?? rows.length,
        loadNextPage: list?.loadMore,
      }}
      coverage={{ total: list?.total ?? rows.length, loaded: rows.length }}
      columns={tableColumns}
      getRowId={idOf}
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
          ? { title: "These rows couldn't be loaded", action: retry && <Button onClick={retry}>Try again</Button> }
          : { title: empty ?? 'Nothing here yet' }
      }
    />
  )
}
