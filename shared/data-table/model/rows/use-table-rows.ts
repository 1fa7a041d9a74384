/*
 * Takes the loaded rows through search, filters and sort, then into groups or a tree, and cuts out
 * the part to draw, along with counts and the ways to get more. Where the source answers, matching
 * passes the rows through untouched, but grouping and the tree are still applied here. Ordering is
 * a task that `useSteps` may run in slices, so its result can lag behind the query, which
 * `isSettling` tells. Paging comes after it and works on the last known result.
 */
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableGrouping, TableQuery, TableRows } from '@quendal/data-table/model/table-base'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { groupingSteps } from '@quendal/data-table/rules/grouping/group-rows'
import { groupingOf } from '@quendal/data-table/rules/grouping/grouping-of'
import { countVisibleRows, type GroupedEntry, pageGroupedRows } from '@quendal/data-table/rules/grouping/page-groups'
import { rowEntries } from '@quendal/data-table/rules/grouping/row-entries'
import type { RowGroup } from '@quendal/data-table/rules/grouping/row-group'
import { type TreeRows, treeRows } from '@quendal/data-table/rules/grouping/tree-rows'
import { coverageNote } from '@quendal/data-table/rules/search/coverage-note'
import { matchSteps } from '@quendal/data-table/rules/search/match-rows'
import { createSearchIndex } from '@quendal/data-table/rules/search/search-index'
import { shownValuesCanHold } from '@quendal/data-table/rules/search/shown-letters'
import { foldAccents } from '@quendal/kit/fold-accents'
import { runInSlices, type Steps } from '@quendal/kit/run-in-slices'
import { warnOnce } from '@quendal/kit/warn-once'
import { useCallback, useEffect, useMemo, useState } from 'react'
import { useHeldRows } from './use-held-rows'
import { useSteps } from './use-steps'

/**
 * One shared array, so that absent data doesn't look like new rows to the memos at every draw.
 */
const NO_ROWS: readonly never[] = []

/** More rows would keep too much text in memory. */
const MOST_INDEXED = 250_000

const loadedRows = <Row>({ data, query }: OrvekDataTableProps<Row>): readonly Row[] =>
  (query?.mode === 'controlled-append' ? query.pagination.rows : data) ?? NO_ROWS

/** How many rows match, where the source says so. */
function sourceTotal<Row>({ query }: OrvekDataTableProps<Row>): number | undefined {
  // A negative total from the host counts as 0.
  if (query?.mode === 'controlled') return Math.max(0, query.totalItems)
  return query?.mode === 'controlled-append' ? query.pagination.totalItems : undefined
}

/** What is there before the first answer. */
function* NOTHING_YET(): Steps<undefined> {}

interface Ordered<Row> {
  /** Until the source has answered, the rows may still lie in other groups than were chosen, or in none. */
  readonly isGrouped: boolean
  /**
   * In the order of the tree where there is one.
   */
  readonly matching: readonly Row[]
  /**
   * Only without grouping, and where the host names parents.
   */
  readonly tree?: TreeRows<Row>
  readonly groups: readonly RowGroup<Row>[]
}

interface RowsInput<Row> {
  readonly settings: OrvekDataTableProps<Row>
  readonly query: TableQuery
  readonly columns: readonly TableColumn<Row>[]
  readonly grouping: TableGrouping
}

/** Searches, filters, sorts and groups, as far as the source doesn't. */
function useOrderedRows<Row>({ settings, query, columns, grouping }: RowsInput<Row>) {
  // One index for as long as the table is mounted, shared by all its searches.
  const [index] = useState(createSearchIndex)
  const loaded = loadedRows(settings)
  const { getRowId, toolbar, multiSort } = settings
  const { answeredBy, state } = query
  const { columnIds } = grouping
  const isAnswering = settings.query?.mode === 'controlled-append' && settings.query.isAnswering === true
  const anyOfIds = toolbar?.anyOf?.columnIds
  const scopes = Array.isArray(toolbar?.searchScopes) ? toolbar.searchScopes : undefined
  const roles = toolbar?.searchRoles
  const thenSorts = multiSort?.then
  const parentId = settings.hierarchy?.parentId
  // Another page or page size leaves the same rows, which needn't be looked through again for it.
  const { search, searchMatchMode, searchScope, anyOf, layeredFilters, columnFilters, sort } = state
  const asked = useMemo(
    () => ({ search, searchMatchMode, searchScope, anyOf, layeredFilters, columnFilters, sort, page: 1, pageSize: 0 }),
    [search, searchMatchMode, searchScope, anyOf, layeredFilters, columnFilters, sort],
  )
  // A function of rows rather than a result, because `readAll` below puts rows through the same
  // search that were not loaded when the table was drawn.
  const match = useMemo(
    () =>
      function* matching(rows: readonly Row[]): Steps<readonly Row[]> {
        if (answeredBy === 'source') return rows
        // Reading stored values again costs less than keeping them. Formatted ones are worth it.
        const sought = foldAccents(asked.search).trim()
        const keepsTexts = rows.length <= MOST_INDEXED && columns.some((column) => shownValuesCanHold(column, sought))
        return yield* matchSteps(rows, columns, asked, {
          anyOfIds,
          scopes,
          roles,
          rowId: getRowId,
          thenSorts,
          index: keepsTexts ? index : undefined,
        })
      },
    [columns, asked, answeredBy, anyOfIds, scopes, roles, getRowId, index, thenSorts],
  )
  // Its identity stands for the whole question: `useSteps` starts anew when it changes, so
  // whatever the result depends on has to be in the list below.
  const task = useMemo(
    () =>
      function* order(): Steps<Ordered<Row>> {
        const matching = yield* match(loaded)
        const options = groupingOf(matching, columns, columnIds)
        // Grouping goes before the hierarchy: with both set, no tree is built.
        if (options) return { isGrouped: true, matching, groups: yield* groupingSteps(options) }
        const tree = parentId && treeRows(matching, getRowId, parentId)
        return { isGrouped: false, matching: tree?.rows ?? matching, tree, groups: NO_ROWS }
      },
    [match, loaded, columns, getRowId, columnIds, parentId],
  )
  // Sorted by itself, the page at hand would pass for the answer, and its rows would move twice.
  const [answered, setAnswered] = useState<typeof task>()
  // Set while drawing, so React draws again at once with the new task, and the comparison keeps
  // that from going on forever. It is wrapped because React would call a bare function as an
  // updater.
  if (!isAnswering && answered !== task) setAnswered(() => task)
  // While the source is answering, the last accepted task stays, so the former order remains on
  // screen. Before there is one, the empty task gives no result.
  const { result, isRunning } = useSteps(isAnswering ? (answered ?? NOTHING_YET) : task, loaded.length)
  return { loaded, match, ordered: result, isSettling: isRunning || isAnswering }
}

/** The rows of the page, or all up to it where the page grows. */
function partOf(count: number, pageSize: number, page: number, isNumbered: boolean) {
  // A page size of 0 means no paging, and must not reach the division.
  if (pageSize === 0) return { offset: 0, length: count, pageCount: 1 }
  const pageCount = Math.max(1, Math.ceil(count / pageSize))
  // A page beyond the last one would be empty, and say of itself that it isn't there.
  const shown = Math.min(page, pageCount)
  // With 60 rows, a page size of 25 and page 3, a numbered table starts at 50 and a growing one
  // shows from 0 up to 75. The length may reach past the end, where slicing simply stops.
  return isNumbered
    ? { offset: (shown - 1) * pageSize, length: pageSize, pageCount }
    : { offset: 0, length: shown * pageSize, pageCount }
}

export function useTableRows<Row>(input: RowsInput<Row>): TableRows<Row> {
  const { settings, query, grouping } = input
  const { isLoading = false, getRowId, pagination = 'progressive', coverage, tableId } = settings
  const { answeredBy, state } = query
  const { loaded, match, ordered, isSettling } = useOrderedRows(input)
  const { matching, groups, tree, isGrouped } = ordered ?? { matching: NO_ROWS, groups: NO_ROWS, isGrouped: false }
  const { collapsed } = grouping

  const visible = isGrouped ? countVisibleRows(groups, collapsed) : matching.length
  // These rows are already the page, or all that was appended so far, so cutting them by page size
  // again would hide some.
  const isWhole = answeredBy === 'source' || settings.query?.mode === 'controlled-append'
  const part = partOf(visible, isWhole ? 0 : state.pageSize, state.page, pagination === 'numbered')
  const { offset, length } = part
  const { entries, sharedIds } = useMemo(() => {
    const rows = matching.slice(offset, offset + length)
    const page: readonly GroupedEntry<Row>[] = isGrouped
      ? pageGroupedRows(groups, collapsed, offset, length)
      : rows.map((row, dataIndex) => ({ kind: 'row', row, dataIndex }))
    return rowEntries(page, getRowId, tree?.depthById)
  }, [matching, groups, isGrouped, collapsed, offset, length, getRowId, tree])
  useEffect(() => {
    const table = tableId ? ` "${tableId}"` : ''
    for (const id of sharedIds) {
      warnOnce(
        `[OrvekDataTable${table}] More than one row has the id "${id}". Both are drawn, but a press may open either.`,
      )
    }
  }, [sharedIds, tableId])

  // Looks among all loaded rows, so a row is also found when filters or paging leave it out.
  const rowNow = useCallback((id: string) => loaded.find((row) => getRowId(row) === id), [loaded, getRowId])
  const held = useHeldRows(entries, rowNow)
  // Only the rows themselves; entries of other kinds drop out.
  const page = useMemo(() => held.entries.flatMap((entry) => (entry.kind === 'row' ? entry.row : [])), [held.entries])
  const source = sourceTotal(settings)
  const appended = settings.query?.mode === 'controlled-append' ? settings.query.pagination : undefined
  // False for rows that are taken whole, since their part already reaches the end. `loadMore` then
  // asks the host.
  const hasMoreHere = pagination === 'progressive' && offset + length < visible
  const { pageSize } = state
  const readAll = appended?.hasNextPage ? appended.readAll : undefined
  // Here the loaded rows begin at offset 0 whatever the page, so the count before them comes from
  // the page number: 50 on page 3 of 25.
  const isPaged = settings.query?.mode === 'controlled' && source !== undefined && pageSize > 0
  // 101 rows at 25 a page make 5. The 0 for other tables lets the count from `partOf` win below.
  const pageCount = isPaged ? Math.ceil(source / pageSize) : 0
  // For appended rows that were filtered here, the total is what matched among them, not the
  // number the source gives.
  return {
    idOf: getRowId,
    loaded,
    matching,
    ...held,
    page,
    countBefore: isPaged ? (state.page - 1) * pageSize : offset,
    groups,
    tree,
    total: query.isFiltered && appended && answeredBy === 'client' ? matching.length : (source ?? matching.length),
    scope: pageCount > 1 ? 'page' : 'all',
    coverage: coverageNote({
      ...coverage,
      loaded: coverage?.loaded ?? loaded.length,
      total: coverage?.total ?? source ?? (isWhole ? undefined : loaded.length),
      ...(isGrouped && appended && { matched: undefined }),
      answeredBy,
      noun: settings.grouping?.rowNoun,
    }),
    // While more is on its way, nobody can say that there are none.
    isPending:
      (matching.length === 0 && appended?.isFetchingNextPage) ||
      (loaded.length === 0 ? isLoading : ordered === undefined),
    isSettling,
    readAll: readAll && (async (progress) => runInSlices(match(await readAll(progress)), progress.signal)),
    pageCount: Math.max(pageCount, part.pageCount),
    hasMore: hasMoreHere || Boolean(appended?.hasNextPage),
    isLoadingMore: Boolean(appended?.isFetchingNextPage),
    // Shows more of the rows at hand first, and only then fetches.
    loadMore() {
      if (!hasMoreHere) return appended?.loadNextPage?.()
      query.change({ page: state.page + 1 }, { history: 'replace' })
    },
  }
}
