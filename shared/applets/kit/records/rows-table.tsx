import { RegionSkeleton } from '@quendal/design-system/empty-state/region-skeleton'
import { clientLazy } from '@quendal/kit/lazy'
import type { ReactNode } from 'react'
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
  /** Cells are changed in place, filled down, pasted as a block and undone, as in a spreadsheet. */
  readonly editable?: boolean
  /** Offers to group the rows. The name of a column groups them by it at first. */
  readonly groups?: boolean | string
  /** Answers in groups that open, first by this column, with the totals of the columns. */
  readonly drill?: string
  /** Offers to keep the table as it is arranged under a name. The applet remembers these views for each person. */
  readonly views?: boolean
  /** Offers the archived rows as a list of their own, each with a way back. */
  readonly archive?: boolean
  /** What a row shows below itself once it is opened there. */
  readonly panel?: (row: TableRow) => ReactNode
}

const Waiting = () => <RegionSkeleton shape="rows" count={5} />

const DataTable = clientLazy<RowsTableProps>(async () => (await import('./rows-data-table')).RowsDataTable, {
  loading: Waiting,
})

/** Rows of a source in the data table: people sort, filter and search them there. */
export function RowsTable(props: RowsTableProps) {
  const { status } = useColumns(props.source)
  if (props.status === 'loading' || status === 'loading') return <Waiting />
  // Another source is another table: what is undone there must not be a change of the one before, which nobody sees.
  return <DataTable key={props.source} {...props} />
}
