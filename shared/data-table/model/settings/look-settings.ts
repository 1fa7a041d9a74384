import type { EmptyStateSpec, RowDensity } from '@quendal/design-system/table'
import type { TableStyle } from '@quendal/design-system/table-style'
import type { ReactNode } from 'react'

/** How columns share the width: see `planColumnWidths`. */
export type ColumnWidthMode = 'grow' | 'declared' | 'share' | 'off'

export type CellLines = 'one' | 'two' | 'natural'

export interface RowCardControls {
  open?(): unknown
  readonly selectable?: boolean
  readonly selected?: boolean
  onSelectedChange?(selected: boolean): void
  renderCell(columnId: string): ReactNode
  readonly actions?: ReactNode
  readonly density?: RowDensity
  /** Of a row that can be opened out. */
  readonly isExpanded?: boolean
  toggleExpanded?(): void
  readonly expandedDetail?: ReactNode
}

export type RowCardRenderer<Row> = (row: Row, index: number, controls: RowCardControls) => ReactNode

export interface LookSettings<Row> {
  readonly presentation?: 'table' | 'list'
  readonly listItem?: { title?(row: Row): ReactNode; subtitle?(row: Row): ReactNode }
  readonly mobileCards?: RowCardRenderer<Row>
  /** A width, or "always" or "never". "sm" when absent. */
  readonly mobileCardsBreakpoint?: 'sm' | 'md' | 'lg' | 'xl' | 'always' | 'never'
  readonly cardsLayout?: 'list' | 'grid'
  /** Labels stand on one line when absent. */
  readonly headerWrap?: 'two-lines'
  readonly density?: RowDensity
  rowClassName?(row: Row, index: number): string | undefined
  cellClassName?(row: Row, columnId: string, index: number): string | undefined
  /** Gets the drawn row, and returns what stands in its place. */
  rowWrapper?(row: Row, drawn: ReactNode): ReactNode
  readonly zebra?: boolean
  /** Of every row, in pixels. */
  readonly rowHeight?: number
  readonly cellLines?: CellLines
  readonly tableStyle?: { readonly style?: TableStyle; onChange?(style: TableStyle): void }

  /** True when absent: what finds no room shows in the details of each row. */
  readonly foldColumns?: boolean
  /** "grow" when absent. */
  readonly columnWidths?: ColumnWidthMode
  readonly stickyHeader?: boolean
  /** True when absent. */
  readonly resizableColumns?: boolean
  /** True when absent. */
  readonly reorderableColumns?: boolean
  readonly headerFilters?: {
    readonly applyLabel?: string
    readonly showCancel?: boolean
    readonly footerHint?: ReactNode
    readonly allowNegation?: boolean
    readonly allowNullModes?: boolean
  }
  readonly emptyState?: Partial<EmptyStateSpec> & {
    /** One line in place of the whole table. */
    readonly row?: boolean
  }
}
