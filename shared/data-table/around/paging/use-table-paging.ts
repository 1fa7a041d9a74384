/*
 * Routes a table's wish for more rows to one of two hooks: one asks the host's source, the other
 * uncovers rows already at hand. Both are called on every render, as React requires of hooks, and
 * their enabled flags exclude each other.
 */
import type { TableModel } from '@quendal/data-table/model/table-model'
import { stableJson } from '@quendal/kit/stable-json'
import { useProgressiveRows } from './use-progressive-rows'
import { useScrollIntentPaging } from './use-scroll-intent-paging'

/** More rows of a table: from its source, or of those that the page holds already. */
export function useTablePaging({ settings, query, rows, grouping, scrollBox }: TableModel<unknown>) {
  // Page and page size are no part of the question, so turning a page or raising the batch doesn't
  // start it over, while another search, sort or grouping does.
  const { page: _page, pageSize, ...question } = query.state
  const queryKey = stableJson([question, grouping.columnIds])
  const appended = settings.query?.mode === 'controlled-append' ? settings.query.pagination : undefined
  const isNumbered = settings.query?.mode === 'controlled' || settings.pagination === 'numbered'
  const container = scrollBox

  const source = useScrollIntentPaging({
    container,
    queryKey,
    enabled: appended !== undefined,
    hasNextPage: rows.hasMore,
    isFetchingNextPage: rows.isLoadingMore,
    loading: rows.isPending,
    error: appended?.error,
    loadNextPage: rows.loadMore,
    rowCount: rows.loaded.length,
  })
  // Turned pages switch off loading here, but numberedPageHasMore still lets the hook measure the
  // box and warn about unused height.
  const held = useProgressiveRows({
    container,
    queryKey,
    enabled: appended === undefined && !isNumbered,
    hasMore: rows.hasMore,
    shownCount: rows.page.length,
    pageSize,
    showMore: rows.loadMore,
    // Nobody asked for it, so Back must not lead to the smaller page.
    onPageSizeChange: (next) => query.change({ pageSize: next }, { history: 'replace' }),
    numberedPageHasMore: isNumbered && query.state.page < rows.pageCount,
  })
  return { source: appended && source, held, isNumbered }
}
