import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { cellValue, columnId, hasAccessor } from '@quendal/data-table/rules/columns/read-column'
import { withChoiceLabels } from '@quendal/data-table/rules/paste/cell-texts'

/** Buttons say nothing of a row, and neither does a column without a value. */
export const copiedColumns = <Row>(columns: readonly TableColumn<Row>[]): readonly TableColumn<Row>[] =>
  columns.filter((column) => !column.customActions && hasAccessor(column))

/** The value as it is copied: choices by their words, moments as texts, all else as it is stored. */
export function copiedValue<Row>(row: Row, column: TableColumn<Row>): unknown {
  const value = withChoiceLabels(column, cellValue(row, column), row)
  return value instanceof Date ? (Number.isNaN(value.getTime()) ? null : value.toISOString()) : value
}

/** The copied values of a row, by the ids of their columns. */
export const copiedRecord = <Row>(row: Row, columns: readonly TableColumn<Row>[]): Readonly<Record<string, unknown>> =>
  Object.fromEntries(columns.map((column) => [columnId(column), copiedValue(row, column)]))
