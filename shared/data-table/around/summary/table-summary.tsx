/*
 * Connects the summary box to the table around it. TableSummary takes the metrics from the
 * settings, or else builds them from the columns that carry a kpi, and describes the rows they are
 * counted over. It also tells the box when the rows cannot be counted yet, and writes a pressed
 * card's filter into the table's query.
 */
import { useStored } from '@quendal/data-table/model/live/stores'
import type { SummaryContext, SummaryMetric } from '@quendal/data-table/model/settings/summary-settings'
import { useTable } from '@quendal/data-table/model/table-model'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import {
  columnId,
  columnLabel,
  columnsById,
  filterValueOf,
  formatCellValue,
} from '@quendal/data-table/rules/columns/read-column'
import { columnFilterTest } from '@quendal/data-table/rules/filters/match-column'
import { columnMetric } from '@quendal/data-table/rules/sums/column-metric'
import { useCallback, useMemo } from 'react'
import { TableSummaryBox } from './table-summary-box'

/** The figures that the columns themselves name. */
function columnMetrics<Row>(columns: readonly TableColumn<Row>[]): readonly SummaryMetric<Row>[] {
  // An empty list drops a column without a kpi from the result.
  return columns.flatMap((column) => {
    const { kpi } = column
    if (!kpi) return []
    return {
      id: columnId(column),
      label: columnLabel(column),
      value({ rows }) {
        const { value } = columnMetric(kpi, column, rows)
        const isCount = kpi.op === 'count'
        // A count of prices is no price, so it skips the column's own format. A null passes
        // through, and the box shows it as no value.
        return value === null || isCount ? value : (formatCellValue(column, value)?.text ?? value)
      },
    }
  })
}

export function TableSummary() {
  const { settings, columns, rows, query, edits } = useTable<unknown>()
  const { summary, read, editing } = settings
  // While a pasted column is being saved row by row, a sum would have a part of it. What has failed waits for the person.
  const hasBlock = useStored(edits.store, (pending) => pending.size > 1)
  const hasFailed = useStored(edits.unsaved, ({ count }) => count > 0)
  // A single pending edit does not hold the figures back, and one failure releases them, as they
  // would otherwise stay pending until somebody acted.
  const isSavingBlock = editing?.autoSave === true && hasBlock && !hasFailed
  const ofColumns = useMemo(() => columnMetrics(columns.all), [columns.all])
  // Metrics in the settings replace those of the columns entirely; an empty list there hides the
  // box.
  const metrics = summary?.metrics ?? ofColumns
  const byId = useMemo(() => columnsById(columns.all), [columns.all])
  const { coverage, loaded, matching } = rows
  const reach = rows.scope === 'page' ? 'page' : coverage.scope
  const { isFiltered } = query
  const context = useMemo(
    (): SummaryContext<unknown> => ({ rows: matching, isFiltered, coverage: reach }),
    [matching, isFiltered, reach],
  )
  // Starts from the loaded rows and not from the matching ones, so the figure does not shrink with
  // the filters in force. A filter on an unknown column leaves no rows. The callback is memoized
  // because the box counts again whenever it changes.
  const rowsForFilter = useCallback(
    ({ columnId: id, value }: NonNullable<SummaryMetric<unknown>['filter']>) => {
      const column = byId.get(id)
      const test = columnFilterTest(value)
      return column ? loaded.filter((row) => test(filterValueOf(row, column))) : []
    },
    [byId, loaded],
  )
  if (metrics.length === 0) return null

  const failed = read?.status === 'error'
  return (
    <TableSummaryBox
      summary={{ ...summary, metrics }}
      context={context}
      columnFilters={query.state.columnFilters}
      onColumnFiltersChange={(columnFilters) => query.change({ columnFilters })}
      rowsForFilter={rowsForFilter}
      canReadRows={!failed && !rows.isPending && !isSavingBlock}
      failed={failed}
    />
  )
}
