import { RegionSkeleton } from '@quendal/design-system/empty-state/region-skeleton'
import { clientLazy } from '@quendal/kit/lazy'
import type { ReadStatus } from '../rows/read-state'
import { useColumns } from '../rows/use-sources'
import type { RowsColumn } from './table-columns'
import type { RowValues } from './value-text'

export type TableRow = RowValues & { readonly _id: string }

export interface RowsTableProps {
  /** The alias of the source. */
  readonly source: string
  /** When they come straight from `useRows`, the table also reads the rows that are still missing. */
  readonly rows: readonly TableRow[]
  /** All of the source's when absent. */
  readonly columns?: readonly (string | RowsColumn<TableRow>)[]
  readonly onOpen?: (row: TableRow) => unknown
  /** What stands in place of no rows. */
  readonly empty?: string
  readonly status?: ReadStatus
}

const Waiting = () => <RegionSkeleton shape="rows" count={5} />

const DataTable = clientLazy<RowsTableProps>(async () => (await import('./rows-data-table')).RowsDataTable, {
  loading: Waiting,
})

/** Rows of a source in the data table: people sort, filter and search them there. */
export function RowsTable(props: RowsTableProps) {
  const { status } = useColumns(props.source)
  return props.status === 'loading' || status === 'loading' ? <Waiting /> : <DataTable {...props} />
}
