import type { ReadState } from '@quendal/design-system/read-state'
import type { EmptyStateSpec, RowDensity } from '@quendal/design-system/table'
import type { ReactNode } from 'react'
import type { KnownColumn, LiteColumn } from './columns'
import type { LiteSort } from './sort-rows'

export interface LiteTableProps<Row> {
  data: readonly Row[]
  columns: readonly LiteColumn<Row>[]
  /** Unique within the data. */
  getRowId(row: Row): string
  onRowOpen?(row: Row): unknown
  getRowHref?(row: Row): string | null | undefined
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

/** What every row is drawn with. It stays the same while the table is drawn anew with the same columns. */
export interface LiteParts<Row> extends Pick<LiteTableProps<Row>, 'columns' | 'cells'> {
  /** The columns that have cells. */
  readonly drawn: readonly KnownColumn<Row>[]
  readonly actions: readonly KnownColumn<Row>[]
  readonly copy: 'none' | 'button' | 'host'
  /** Opens the row in the caller's way. Without it, its own link does. */
  readonly open: ((row: Row) => unknown) | undefined
  /** Some rows open. */
  readonly opens: boolean
  /** Checks the row's box or clears it; nothing where the rows have none. */
  readonly toggle: ((id: string) => void) | undefined
  readonly location: string
}

/** One row. Where all of it is the same as before, the row isn't drawn anew. */
export interface LiteRowProps<Row> {
  readonly row: Row
  /** Its place, for cells that the caller draws. It is 0 where there are none, so that a sort draws few rows anew. */
  readonly index: number
  readonly isStriped: boolean
  readonly id: string
  readonly href: string | null | undefined
  /** Nothing where no row can be the selected one. */
  readonly isSelected: boolean | undefined
  readonly isChecked: boolean
  readonly isSelectable: boolean
  readonly className: string | undefined
  readonly parts: LiteParts<Row>
}

export const hasEndCell = <Row>({ copy, actions }: LiteParts<Row>) => copy !== 'none' || actions.length > 0

/** The keyboard must reach its rows. */
export const holdsControls = <Row>(parts: LiteParts<Row>): boolean =>
  parts.opens ||
  hasEndCell(parts) ||
  parts.toggle !== undefined ||
  parts.drawn.some(({ column }) => column.href || column.cell)
