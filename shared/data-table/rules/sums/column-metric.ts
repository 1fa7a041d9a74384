import type { ColumnMetric, TableColumn } from '@quendal/data-table/rules/columns/column'
import { cellValue } from '@quendal/data-table/rules/columns/read-column'
import { isEmptyValue } from '@quendal/data-table/rules/values/empty-value'
import { numberTotals } from './summarize-column'

interface MetricResult {
  readonly value: number | null
  readonly tone?: string
}

function metricValue<Row>(metric: ColumnMetric<Row>, column: TableColumn<Row>, rows: readonly Row[]): number | null {
  const { op } = metric
  // Each is called on its metric, which may be an object with a memory of its own.
  const choose = metric.where ? (row: Row) => metric.where?.(row) : undefined
  const chooseCounted = metric.countWhere ? (row: Row) => metric.countWhere?.(row) : undefined
  if (op === 'count') {
    return rows.filter(choose ?? chooseCounted ?? ((row) => !isEmptyValue(cellValue(row, column)))).length
  }
  const chosen = choose ? rows.filter(choose) : rows
  const { sum, average, max } = numberTotals(chosen.map((row) => cellValue(row, column)))
  return op === 'sum' ? sum : op === 'avg' ? average : max
}

/** A column's metric over the rows, with the tone that the column gives the result. */
export function columnMetric<Row>(
  metric: ColumnMetric<Row>,
  column: TableColumn<Row>,
  rows: readonly Row[],
): MetricResult {
  const value = metricValue(metric, column, rows)
  return { value, tone: value === null ? undefined : metric.tone?.(value) }
}
