import { type ColumnAccessor, hasValue } from '@quendal/design-system/rows/column-value'
import type { TableRecordControls } from '@quendal/design-system/table-contexts'
import type { ReactNode } from 'react'

export type SortDirection = 'asc' | 'desc'

/** A column, in the words of the data table's. */
export interface LiteColumn<Row> extends ColumnAccessor<Row> {
  readonly id?: string
  readonly header?: ReactNode
  /** Its name in words, where the header is none. */
  readonly label?: string
  cell?(row: Row, index: number): ReactNode
  href?(row: Row): string | null | undefined
  sortValue?(row: Row): unknown
  readonly sortable?: boolean
  /** The direction that the first press on the header gives. */
  readonly defaultSortDirection?: SortDirection
  sortAriaLabel?(direction: SortDirection | undefined): string
  copyValue?(row: Row): unknown
  readonly hidden?: boolean
  /** Such a column has no cells: its controls stand at the end of each row. */
  customActions?(row: Row, controls: TableRecordControls): ReactNode
  readonly align?: 'left' | 'right' | 'center'
  readonly width?: number | string
  readonly minWidth?: number | string
  readonly mobileHidden?: boolean
  /** False: a press on its cells does not open the row. */
  readonly opensRow?: boolean
  readonly helpText?: string
  readonly headerClassName?: string
  readonly className?: string
}

/** A column with what its description leaves open. */
export interface KnownColumn<Row> {
  readonly column: LiteColumn<Row>
  readonly id: string
  readonly label: string
}

export const knownColumns = <Row>(columns: readonly LiteColumn<Row>[]): KnownColumn<Row>[] =>
  columns.map((column, index) => {
    const id = column.id ?? column.accessorKey ?? `col-${index}`
    return { column, id, label: column.label ?? (typeof column.header === 'string' ? column.header : id) }
  })

export const isSortable = <Row>(column: LiteColumn<Row>): boolean =>
  column.sortable !== false && (column.sortValue !== undefined || hasValue(column))
