import type { ColumnMetric, TableColumn } from '@quendal/data-table/rules/columns/column'
import {
  cellValue,
  columnId,
  columnsById,
  formatCellValue,
  sortValueOf,
} from '@quendal/data-table/rules/columns/read-column'
import type { Aggregate, SummaryKind } from '@quendal/data-table/rules/sums/summarize-column'
import type { GroupingOptions, GroupLevel } from './group-rows'

/** A value by the words that its column has for it. */
function labelReader<Row>(column: TableColumn<Row>): GroupLevel<Row>['labelOf'] {
  const choices = column.editOptions ?? column.filterOptions
  if (!column.format && !choices) return undefined
  const labels = new Map(choices?.map(({ value, label }) => [value, label]))
  return (value) => {
    const formatted = formatCellValue(column, value)
    return labels.get(String(value)) ?? (formatted?.ok && !formatted.empty ? formatted.text : undefined)
  }
}

const levelOf = <Row>(column: TableColumn<Row>): GroupLevel<Row> => ({
  columnId: columnId(column),
  readCell: (row) => cellValue(row, column),
  readSortValue: (row) => sortValueOf(row, column),
  labelOf: labelReader(column),
})

const METRIC_KINDS: Readonly<Record<ColumnMetric<never>['op'], SummaryKind>> = {
  count: 'filled',
  sum: 'sum',
  avg: 'average',
  max: 'max',
}

/** Groups say of a column what the table's summary says of it. */
function aggregateOf<Row>(column: TableColumn<Row>, metric: ColumnMetric<Row>): Aggregate<Row> {
  const isCount = metric.op === 'count'
  const choose = (row: Row) => metric.where?.(row) ?? (isCount ? metric.countWhere?.(row) : undefined)
  return {
    spec: { kind: METRIC_KINDS[metric.op], format: (value) => formatCellValue(column, value)?.text ?? '' },
    readCell(row) {
      const isChosen = choose(row)
      if (isChosen === false) return undefined
      return isChosen && isCount ? true : cellValue(row, column)
    },
  }
}

/** How rows are grouped by these columns; nothing where the outermost one isn't among the table's. */
export function groupingOf<Row>(
  rows: readonly Row[],
  columns: readonly TableColumn<Row>[],
  columnIds: readonly string[],
): GroupingOptions<Row> | undefined {
  const known = columnsById(columns)
  const [first, ...further] = columnIds.flatMap((id) => known.get(id) ?? []).map(levelOf)
  if (!first || columnIds[0] !== first.columnId) return undefined
  const aggregates = columns.flatMap((column) =>
    column.kpi ? [[columnId(column), aggregateOf(column, column.kpi)] as const] : [],
  )
  // biome-ignore lint/suspicious/noThenProperty: it holds no function, so nobody takes it for a promise.
  return { ...first, rows, aggregates: Object.fromEntries(aggregates), then: further }
}
