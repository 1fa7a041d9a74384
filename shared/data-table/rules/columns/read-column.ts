import { hasValue, valueIn } from '@quendal/design-system/rows/column-value'
import { type FormattedValue, formatFieldValue } from '@quendal/design-system/value-formats'
import { dayWrittenAsMidnight } from '@quendal/kit/format-time'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import type { TableColumn } from './column'

type Named = Pick<TableColumn<never>, 'id' | 'accessorKey' | 'header' | 'label'>

const headerText = ({ header }: Named) => (typeof header === 'string' ? header : '')

/** The key under which a table knows the column. */
export const columnId = (column: Named): string => column.id ?? column.accessorKey ?? headerText(column)

export const columnLabel = (column: Named, id = columnId(column)): string =>
  column.label?.trim() || headerText(column).trim() || id

/** What comes later wins, as where a host replaces a column. */
export const columnsById = <Row>(columns: readonly TableColumn<Row>[]): ReadonlyMap<string, TableColumn<Row>> =>
  new Map(columns.map((column) => [columnId(column), column]))

export const hasAccessor = <Row>(column: TableColumn<Row>): boolean => hasValue(column)

/** Columns come from pages that others wrote. One that fails at a row has no value there, and the table stands. */
export const cellValue = <Row>(row: Row, column: TableColumn<Row>): unknown =>
  nullIfThrown(() => valueIn(column, row)) ?? undefined

/** The currency of a column of money. */
export function columnCurrency<Row>({ format }: TableColumn<Row>): string | undefined {
  const currency = format?.id === 'currency' ? format.options?.currency : undefined
  return typeof currency === 'string' ? currency : undefined
}

/** A column of days shows the one that is meant, also where its midnight in UTC belongs to the day before. */
export const plainDay = (value: unknown): unknown => dayWrittenAsMidnight(value) ?? value

/** What filters and the search read. */
export function filterValueOf<Row>(row: Row, column: TableColumn<Row>): unknown {
  if (column.filterValue) return nullIfThrown(() => column.filterValue?.(row)) ?? undefined
  const value = cellValue(row, column)
  return column.format?.id === 'date' ? plainDay(value) : value
}

export const sortValueOf = <Row>(row: Row, column: TableColumn<Row>): unknown =>
  column.sortValue ? nullIfThrown(() => column.sortValue?.(row)) : cellValue(row, column)

/** The value as the column shows it; nothing for a column without a format. */
export const formatCellValue = <Row>(column: TableColumn<Row>, value: unknown): FormattedValue | undefined =>
  column.format && formatFieldValue(value, column.format)
