import { useTablePaging } from '@quendal/data-table/around/paging/use-table-paging'
import { useTable } from '@quendal/data-table/model/table-model'
import { PAGE_SIZES } from '@quendal/data-table/rules/paging/page-sizes'
import { cn } from '@quendal/design-system/cn'
import { ErrorNotice } from '@quendal/design-system/errors'
import { ShowMoreRow } from '@quendal/design-system/loaders/show-more-row'
import { countedNoun } from '@quendal/kit/format'
import { TablePagination } from './table-pagination'

/** Fewer rows need no footer. */
const FEW_ROWS = Math.min(...PAGE_SIZES)

/** What a search or a filter has found. It is seen where the footer doesn't tell it. */
function FoundRows() {
  const { settings, query, rows } = useTable<unknown>()
  if (!query.isFiltered || rows.isPending || rows.total === undefined) return null
  return (
    <p
      role="status"
      data-orvek-table-found=""
      className={cn(
        'pt-2 text-center text-footnote text-muted-foreground',
        rows.total === 0 ? 'sr-only' : '[[data-orvek-table-footer]+&]:sr-only',
      )}
    >
      {!rows.isSettling && `${countedNoun(rows.total, settings.grouping?.rowNoun ?? 'row')} found`}
    </p>
  )
}

/** The foot of a table: which of its rows are shown, and the way to the others. */
export const TableFooter = () => (
  <>
    <Pages />
    <FoundRows />
  </>
)

function Pages() {
  const table = useTable<unknown>()
  const { settings, query, rows, scrollBox } = table
  const { source, held, isNumbered } = useTablePaging(table)
  const { page, pageSize } = query.state
  const total = rows.total ?? rows.matching.length

  if (source) {
    if (source.error) {
      return (
        <ErrorNotice
          size="compact"
          title="Couldn't load more rows"
          error={source.error}
          onRetry={source.requestNextPage}
        />
      )
    }
    if (!rows.hasMore && total <= FEW_ROWS && !rows.isSettling) return null
    return (
      <ShowMoreRow
        // A row that somebody has changed may stand there although it no longer matches.
        shown={Math.min(rows.page.length, total)}
        total={rows.total}
        busy={rows.isLoadingMore}
        isSettling={rows.isSettling}
        hasMore={rows.hasMore}
        onShowMore={source.requestNextPage}
      />
    )
  }
  const isWhole = page === 1 && (pageSize === 0 || total <= pageSize)
  if (rows.isPending || (total <= FEW_ROWS && isWhole && !rows.isSettling)) return null
  return (
    <TablePagination
      totalItems={total}
      itemsPerPage={pageSize}
      currentPage={page}
      allValue={0}
      // A source is asked for pages, and would have to send all of its rows at once.
      showAllOption={query.answeredBy === 'client'}
      isFetching={settings.isLoading}
      isSettling={rows.isSettling}
      onPageChange={(next) => {
        query.change({ page: next })
        // The next page begins at its top.
        scrollBox.current?.scrollTo({ top: 0 })
      }}
      onItemsPerPageChange={(size) => query.change({ pageSize: size, page: 1 })}
      progressive={
        isNumbered
          ? undefined
          : {
              shownCount: rows.page.length,
              loadedCount: rows.loaded.length,
              hasMore: held.hasMore,
              onShowMore: held.showMore,
            }
      }
    />
  )
}
