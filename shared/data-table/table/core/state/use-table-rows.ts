/*
 * Turns the loaded rows into those the table shows. Rows come from `data` or from an appending
 * query; they are filtered and sorted here unless the source has answered the query, then cut to
 * the pages opened so far and wrapped as entries. `loadMore` closes the circle by raising the page
 * in the query state or by asking the source for its next page.
 */
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { queryRowsLocally } from '@quendal/data-table/rules/filters/local-query'
import { useMemo } from 'react'
import type { OrvekDataTableProps } from '../settings/table-settings'
import type { RowEntry, TableQuery, TableRows } from '../table-model'

const NO_ROWS: readonly never[] = []

/**
 * An appending query brings its own rows, and `data` isn't looked at then, even where those rows
 * are missing.
 */
const loadedRows = <Row>({ data, query }: OrvekDataTableProps<Row>): readonly Row[] =>
  (query?.mode === 'controlled-append' ? query.pagination.rows : data) ?? NO_ROWS

/** How many rows match, where the source says so. */
function sourceTotal<Row>({ query }: OrvekDataTableProps<Row>): number | undefined {
  if (query?.mode === 'controlled') return query.totalItems
  return query?.mode === 'controlled-append' ? query.pagination.totalItems : undefined
}

interface RowsInput<Row> {
  readonly settings: OrvekDataTableProps<Row>
  readonly query: TableQuery
  readonly columns: readonly TableColumn<Row>[]
}

/** The rows that match, in their order, and those of the page. */
export function useTableRows<Row>({ settings, query, columns }: RowsInput<Row>): TableRows<Row> {
  const { isLoading = false, getRowId, toolbar } = settings
  const { state, answeredBy } = query
  const loaded = loadedRows(settings)
  const anyOfIds = toolbar?.anyOf?.columnIds
  const matching = useMemo(() => {
    // The source has already searched and sorted, so its rows pass through untouched.
    if (answeredBy === 'source') return loaded
    const { search, searchMatchMode: matchMode, anyOf, layeredFilters: layers, columnFilters, sort } = state
    // Without a list from the toolbar, every column that has an id or an accessor key is looked
    // through. A column with neither adds an empty array, which `flatMap` drops.
    const looked = anyOfIds ?? columns.flatMap((column) => column.id ?? column.accessorKey ?? [])
    return queryRowsLocally(loaded, columns, {
      search,
      matchMode,
      anyOf: { query: anyOf, columnIds: looked },
      layers,
      columnFilters,
      sort,
    })
  }, [loaded, columns, state, answeredBy, anyOfIds])

  // Pages add up and don't replace each other: with 25 rows to a page, page 3 shows the first 75.
  // A page size of 0 shows all.
  const most = answeredBy === 'source' || state.pageSize === 0 ? matching.length : state.pageSize * state.page
  const page = useMemo(() => (matching.length > most ? matching.slice(0, most) : matching), [matching, most])
  const entries = useMemo(
    (): readonly RowEntry<Row>[] =>
      page.map((row, index) => ({ kind: 'row', id: getRowId(row), row, index, level: 0 })),
    [page, getRowId],
  )
  const appended = settings.query?.mode === 'controlled-append' ? settings.query.pagination : undefined
  const hasMoreHere = page.length < matching.length
  // `total` stays undefined when the source answers but gives no count, as the loaded rows may not
  // be all. `isPending` holds only while there are no rows, so loading again keeps the present
  // ones on show.
  return {
    idOf: getRowId,
    loaded,
    matching,
    entries,
    page,
    groups: NO_ROWS,
    total: sourceTotal(settings) ?? (answeredBy === 'client' ? matching.length : undefined),
    isPending: isLoading && loaded.length === 0,
    hasMore: hasMoreHere || Boolean(appended?.hasNextPage),
    isLoadingMore: Boolean(appended?.isFetchingNextPage),
    loadMore() {
      // Rows in hand come before new ones. Of 60 matches with 25 to a page, two calls lead to 50
      // and then 60; only the next call asks the source.
      if (hasMoreHere) query.change({ page: state.page + 1 }, { history: 'replace' })
      else appended?.loadNextPage?.()
    },
  }
}
