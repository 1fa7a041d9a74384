import type { TableQueryState, TableSort } from '@quendal/data-table/rules/address/query-state'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnsById, sortValueOf } from '@quendal/data-table/rules/columns/read-column'
import { queryRowsLocally } from '@quendal/data-table/rules/filters/local-query'
import { sortSteps } from '@quendal/data-table/rules/slices/sort-steps'
import { ROWS_PER_STEP, type Steps } from '@quendal/kit/run-in-slices'
import { type RankedSearchOptions, rankedSearchSteps } from './ranked-search'

interface MatchOptions<Row> extends RankedSearchOptions<Row> {
  /** Where the match-any text is looked for. Every column when absent. */
  readonly anyOfIds?: readonly string[]
  /** The sorts after the first. */
  readonly thenSorts?: readonly TableSort[]
}

/** The rows that a table at hand has for what is asked, in order. The best matches come first while nothing is sorted. */
export function* matchSteps<Row>(
  rows: readonly Row[],
  columns: readonly TableColumn<Row>[],
  state: TableQueryState,
  { anyOfIds, thenSorts = [], ...search }: MatchOptions<Row>,
): Steps<readonly Row[]> {
  const { columnFilters, layeredFilters: layers, anyOf, sort } = state
  const isNarrowed = anyOf.trim() !== '' || layers.length > 0 || Object.values(columnFilters).some(Boolean)
  let passed = rows
  if (isNarrowed) {
    const filters = { columnFilters, layers, anyOf: { query: anyOf, columnIds: anyOfIds ?? columns.map(columnId) } }
    const kept: Row[] = []
    for (let from = 0; from < rows.length; from += ROWS_PER_STEP) {
      for (const row of queryRowsLocally(rows.slice(from, from + ROWS_PER_STEP), columns, filters)) kept.push(row)
      yield
    }
    passed = kept
  }
  const { search: query, searchMatchMode: matchMode, searchScope: scope } = state
  let sorted = yield* rankedSearchSteps(passed, columns, query, { ...search, matchMode, scope })
  const known = columnsById(columns)
  // The last first: equal rows keep the order that they have.
  for (const { id, direction } of [...(sort ? [sort] : []), ...thenSorts].reverse()) {
    const column = known.get(id)
    if (!column || column.sortable === false) continue
    sorted = yield* sortSteps(sorted, (row) => sortValueOf(row, column), direction)
  }
  return sorted
}
