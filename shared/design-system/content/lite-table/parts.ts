import type { ReadState } from '@quendal/design-system/read-state'
import type { EmptyStateSpec, RowDensity } from '@quendal/design-system/table'
import type { ReactNode } from 'react'
import type { KnownColumn, LiteColumn } from './columns'
import type { RowOpening } from './row-opening'
import type { LiteSort } from './sort-rows'

export interface LiteTableProps<Row> extends RowOpening<Row> {
  data: readonly Row[]
  columns: readonly LiteColumn<Row>[]
  /** Unique within the data. */
  getRowId(row: Row): string
  /** Where the read of the rows stands. */
  read?: ReadState
  emptyState?: EmptyStateSpec | ReactNode
  defaultSort?: LiteSort | null
  /** Given, the caller holds the sort. */
  sort?: LiteSort | null
  onSortChange?(sort: LiteSort | null): void
  density?: RowDensity
  rowPadding?: 'tight' | 'airy'
  /** The id of the selected row. */
  selectedKey?: string | null
  /** "hover" shows the copy of a row while that is pointed at. */
  copyRows?: boolean | 'hover'
  font?: 'sans' | 'mono'
  cells?: 'wrap' | 'truncate'
  /** Names the table, also in copies. */
  ariaLabel?: string
  /** What is higher scrolls. */
  maxHeight?: number | string
  /** Shows so many rows at a time. */
  showMore?: number
  /** Any other word keeps the table on narrow screens. */
  mobile?: string
  rowClassName?(row: Row, index: number): string | undefined
  className?: string
  selection?: {
    has(id: string): boolean
    toggle(id: string): void
    isSelectable?(row: Row): boolean
  }
}

/** What every row is drawn with. */
export interface LiteParts<Row> {
  readonly props: LiteTableProps<Row>
  /** The columns that have cells. */
  readonly drawn: readonly KnownColumn<Row>[]
  readonly actions: readonly KnownColumn<Row>[]
  readonly copy: 'none' | 'button' | 'host'
  readonly opens: boolean
  readonly location: string
}

export const hasEndCell = <Row>({ copy, actions }: LiteParts<Row>) => copy !== 'none' || actions.length > 0
