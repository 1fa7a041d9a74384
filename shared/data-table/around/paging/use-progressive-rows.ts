import { rowsThatFill } from '@quendal/data-table/rules/paging/fill-box'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type RefObject, useEffect, useRef } from 'react'
import { useScrollIntentPaging } from './use-scroll-intent-paging'

interface ProgressiveRowsOptions {
  /** The page holds more rows than it shows. */
  readonly hasMore: boolean
  readonly shownCount: number
  readonly pageSize: number
  /** Shows one more batch. */
  showMore(): unknown
  /** Raises the batch where a box has room for more. */
  onPageSizeChange?(pageSize: number): void
  readonly queryKey: string
  /** What holds the rows. */
  readonly container: RefObject<HTMLElement | null>
  readonly enabled?: boolean
  readonly mode?: 'scroll' | 'manual'
  readonly thresholdPx?: number
  /** The pages are turned, and others follow this one. */
  readonly numberedPageHasMore?: boolean
}

const NUMBERED_WARNING =
  '[OrvekDataTable] Numbered pagination leaves unused table height while later pages exist. Increase the page size, use a content-sized layout, or use progressive pagination to fill available height. The explicit numbered-page setting has been preserved.'
const BATCH_WARNING =
  '[OrvekDataTable] The initial local batch leaves unused table height while more rows are already loaded. Increasing the page-size setting to fill the viewport; this is not a network fetch.'

/** How many more rows the box has room for. */
function missingRows(box: Element, shownCount: number): number {
  const content = box.querySelector('table') ?? box.lastElementChild
  if (!content || box.clientHeight === 0) return 0
  const { top, bottom } = content.getBoundingClientRect()
  return rowsThatFill({
    height: box.clientHeight,
    contentBottom: bottom - box.getBoundingClientRect().top - box.clientTop + box.scrollTop,
    contentHeight: bottom - top,
    shownCount,
  })
}

/** Shows more of the rows at hand as a person scrolls, and as many as a tall box has room for. */
export function useProgressiveRows(options: ProgressiveRowsOptions) {
  const { shownCount, pageSize, showMore, queryKey, container, numberedPageHasMore = false } = options
  const { enabled = true, mode, thresholdPx } = options
  const hasMore = enabled && pageSize > 0 && options.hasMore
  const { requestNextPage } = useScrollIntentPaging({
    container,
    queryKey: `${queryKey}\0${pageSize}`,
    hasNextPage: hasMore,
    loadNextPage: showMore,
    rowCount: shownCount,
    enabled: enabled && pageSize > 0,
    mode,
    thresholdPx,
  })

  const latest = useLatestRef(options)
  const warnedFor = useRef<string>(undefined)
  const hasRoomToFill = hasMore || numberedPageHasMore
  useEffect(() => {
    const box = container.current
    if (!hasRoomToFill || !box) return
    function fill(element: Element) {
      const { shownCount: shown, pageSize: size, onPageSizeChange, queryKey: key } = latest.current
      const missing = missingRows(element, shown)
      if (missing === 0) return
      if (warnedFor.current !== key) console.warn(numberedPageHasMore ? NUMBERED_WARNING : BATCH_WARNING)
      warnedFor.current = key
      if (!numberedPageHasMore) onPageSizeChange?.(size + missing)
    }
    const sizes = new ResizeObserver(() => fill(box))
    sizes.observe(box)
    return () => sizes.disconnect()
  }, [hasRoomToFill, numberedPageHasMore, container, latest])

  return { hasMore, showMore: requestNextPage }
}
