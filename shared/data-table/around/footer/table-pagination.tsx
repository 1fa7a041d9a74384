/*
 * Draws the footer under a table in up to three parts: a select for the page size, a text that
 * says which rows are shown, and the controls that lead to further rows. TablePagination hands its
 * props whole to the first two parts, and picks single ones for the page buttons. The components
 * hold no state of their own: page, size and totals come in as props and changes leave through
 * callbacks, so the caller has to feed the new values back. With "progressive" set, one button for
 * more rows replaces the page buttons, and the wording changes with it.
 */
import { type PageSizeQuestion, pageSizeChoices } from '@quendal/data-table/rules/paging/page-sizes'
import { type ProgressiveCounts, rangeWords } from '@quendal/data-table/rules/paging/range-words'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { DeferredSelect } from '@quendal/design-system/control-select/deferred-select'
import { NO_VALUE } from '@quendal/kit/no-value'
import { PageButtons } from './page-buttons'

/**
 * The same object feeds the range text and decides whether the button for more rows is drawn.
 */
interface ProgressivePagination extends ProgressiveCounts {
  /**
   * While false no button is drawn, but the wrapper around it stays, so a grid keeps its last
   * column.
   */
  readonly hasMore: boolean
  onShowMore(): unknown
}

export interface TablePaginationProps {
  /** How many rows match. */
  totalItems: number
  /** Of a source that only tells whether another page follows. */
  unknownTotal?: { readonly hasNextPage: boolean; readonly pageRowCount: number }
  /**
   * Disables the size select. The page buttons get false where it is absent.
   */
  isFetching?: boolean
  /** The rows still answer the question before, and so would their count. */
  isSettling?: boolean
  /** 0 shows all rows. */
  itemsPerPage: number
  /** From 1. */
  currentPage: number
  onPageChange(page: number): void
  onItemsPerPageChange?(size: number): void
  pageSizeOptions?: readonly number[]
  showItemsPerPageSelect?: boolean
  showPageInfo?: boolean
  showPageControls?: boolean
  /** Offered by their numbers. */
  maxPagesToShow?: number
  /** The size that stands for all rows. */
  allValue?: number
  allOptionLabel?: string
  showAllOption?: boolean
  /** "grid" keeps the words in the middle. */
  layoutType?: 'grid' | 'flex'
  /**
   * Its text replaces both the wide and the narrow wording. Only null or undefined falls back to
   * those, so an empty string is shown as it is.
   */
  labelFormat?(first: number, last: number, total: number): string
  compact?: boolean
  /**
   * Wins over showPageInfo: the range is drawn only if that one is on and this one is off.
   */
  hideEntriesInfo?: boolean
  /** The page grows, in place of being turned. */
  progressive?: ProgressivePagination
  /**
   * Either value withholds the total from the size choices. "loading" also leaves the range empty
   * and makes the page buttons keep their room, while "failed" puts a sign with a spoken label in
   * place of the range.
   */
  countUnavailable?: 'failed' | 'loading'
  /**
   * One of three reasons for the page buttons to keep their room. The others are a count that is
   * loading, and a total of 0 where unknownTotal is not set.
   */
  keepPageSlots?: boolean
  className?: string
}

/** Takes the place of the count while the rows are searched or sorted. */
const UPDATING = 'Updating…'

/**
 * Sizes travel through the select as strings: 25 goes in as "25", and Number turns the chosen one
 * back before the callback hears of it.
 */
function PageSizeSelect(props: TablePaginationProps) {
  const { totalItems, unknownTotal, itemsPerPage, onItemsPerPageChange, isFetching, progressive } = props
  // The total stays undefined where the source can't tell it or the count is missing, so that the
  // choices don't rest on a number nobody knows.
  const question: PageSizeQuestion = {
    sizes: props.pageSizeOptions,
    pageSize: itemsPerPage,
    total: unknownTotal || props.countUnavailable ? undefined : totalItems,
    offersAll: props.showAllOption,
    allValue: props.allValue,
    allLabel: props.allOptionLabel,
  }
  // With one choice or none there is nothing to choose, so the select is disabled then.
  const choices = pageSizeChoices(question)
  return (
    <div className="flex min-w-0 items-center gap-1.5">
      <span aria-hidden className="hidden @md:inline">
        {progressive ? 'Visible rows' : 'Rows per page'}
      </span>
      <DeferredSelect
        aria-label={progressive ? 'Visible row limit' : 'Rows per page'}
        value={String(itemsPerPage)}
        disabled={choices.length <= 1 || isFetching}
        options={choices.map(({ size, label }) => ({ value: String(size), label }))}
        onValueChange={(size) => onItemsPerPageChange?.(Number(size))}
      />
    </div>
  )
}

function RangeInfo(props: TablePaginationProps) {
  const { totalItems, unknownTotal, itemsPerPage, currentPage, progressive, countUnavailable, labelFormat } = props
  // Has to come first: even a count that is loading or has failed belongs to the former question
  // while the rows settle.
  if (props.isSettling) return UPDATING
  // The status element around this stays in the page, so the text that arrives later changes a
  // live region that is already there.
  if (countUnavailable === 'loading') return null
  if (countUnavailable === 'failed') {
    return (
      <span role="img" aria-label="Row count unavailable" title="Row count unavailable">
        {NO_VALUE}
      </span>
    )
  }
  // Both wordings are fetched at once, since the width of the container picks between them in CSS
  // and not here.
  const { first, last, words, short } = rangeWords(
    {
      total: totalItems,
      pageSize: itemsPerPage,
      page: currentPage,
      pageRowCount: unknownTotal?.pageRowCount,
      progressive,
    },
    props.compact,
  )
  const own = labelFormat?.(first, last, totalItems)
  return (
    <>
      {/* Else a page that runs from right to left would read "100 of 25". */}
      <bdi className="hidden @md:inline">{own ?? words}</bdi>
      <bdi className="@md:hidden">{own ?? short}</bdi>
    </>
  )
}

/** Under a table: how many rows a page holds, which ones are shown, and the way to the others. */
export function TablePagination(props: TablePaginationProps) {
  const { showItemsPerPageSelect = true, showPageInfo = true, showPageControls = true, layoutType = 'grid' } = props
  const { totalItems, progressive, compact = false, countUnavailable, hideEntriesInfo = false, className } = props
  // In a grid an empty span stands in for a select or a range that is left out. Without it the
  // next part would slide into the wrong column. A flex row needs no such filler.
  const isGrid = layoutType === 'grid'
  return (
    <div data-orvek-table-footer="" data-orvek-controls="" className={cn('@container w-full min-w-0 pt-2', className)}>
      <div
        className={cn(
          'min-w-0 items-center text-footnote text-muted-foreground',
          compact ? 'gap-1' : 'gap-2',
          isGrid
            ? 'grid grid-cols-[auto_minmax(0,1fr)_auto] @md:grid-cols-[minmax(0,1fr)_auto_minmax(0,1fr)]'
            : 'flex flex-wrap justify-between',
        )}
      >
        {showItemsPerPageSelect ? <PageSizeSelect {...props} /> : isGrid && <span />}
        {showPageInfo && !hideEntriesInfo ? (
          <span role="status" data-orvek-table-page-info="" className="text-center tabular-nums">
            <RangeInfo {...props} />
          </span>
        ) : (
          isGrid && <span />
        )}
        {showPageControls && (
          <div className={cn('flex min-w-0', isGrid && 'justify-end')}>
            {!progressive ? (
              <PageButtons
                total={totalItems}
                pageSize={props.itemsPerPage}
                page={props.currentPage}
                unknownTotal={props.unknownTotal}
                isFetching={props.isFetching ?? false}
                mostNumbers={props.maxPagesToShow ?? 5}
                keepsRoom={
                  countUnavailable === 'loading' ||
                  Boolean(props.keepPageSlots) ||
                  (!props.unknownTotal && totalItems === 0)
                }
                compact={compact}
                onPageChange={props.onPageChange}
              />
            ) : (
              progressive.hasMore && (
                <Button
                  variant="quiet"
                  aria-label="Show more rows"
                  title="Show more already-loaded rows"
                  takesEveryPress
                  onClick={() => progressive.onShowMore()}
                >
                  Show more
                </Button>
              )
            )}
          </div>
        )}
      </div>
    </div>
  )
}
