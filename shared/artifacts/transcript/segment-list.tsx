/*
 * Draws a scrolling list of segments in which rows near the visible range exist in the DOM. A
 * segment's index ties the parts together: each row carries it in data-index, the focus and
 * context menu handlers read it back from there, and search.matches holds such indexes too. The
 * focused index goes back to the virtualizer, which then keeps that row; the pressed index picks
 * the segment that the context menu works on. So the matches must come from the same array as
 * segments, or the marks land on other rows.
 */
import { cn } from '@quendal/design-system/cn'
import { NonEditableContextMenu } from '@quendal/rich-content/blocks/app-bindings/menus'
import { defaultRangeExtractor, useVirtualizer } from '@tanstack/react-virtual'
import { type SyntheticEvent, useCallback, useEffect, useRef, useState } from 'react'
import type { TranscriptSearch } from './search'
import { type SegmentActions, segmentMenuSection } from './segment-actions'
import { TranscriptSegmentItem, type ViewMode } from './segment-item'
import type { TranscriptSegment } from './transcript-segment'

interface SegmentListProps {
  segments: readonly TranscriptSegment[]
  mode: ViewMode
  showsTimecodes: boolean
  search: TranscriptSearch
  copiedId: string | undefined
  actions: SegmentActions
}

/**
 * First guesses by mode, which give the scrollbar a length before rows are drawn; measureElement
 * then puts in the real height of each drawn row.
 */
const ESTIMATED_PX = { detailed: 90, compact: 84, 'text-only': 32 }
const OUT_OF_VIEW = 4

/**
 * Climbs from the event's target to the row around it. A target outside the rows, such as the
 * section itself, gives undefined and not 0, which would be the first segment.
 */
const placeIn = ({ target }: SyntheticEvent): number | undefined => {
  const row = target instanceof Element ? target.closest<HTMLElement>('[data-index]') : null
  return row ? Number(row.dataset.index) : undefined
}

/** A recording of hours has thousands of segments, of which only those in view are drawn. */
export function SegmentList(props: SegmentListProps) {
  const { segments, mode, showsTimecodes, search, copiedId, actions } = props
  const box = useRef<HTMLDivElement>(null)
  const [focused, setFocused] = useState<number>()
  const [pressed, setPressed] = useState<number>()
  const virtualizer = useVirtualizer({
    count: segments.length,
    getScrollElement: () => box.current,
    estimateSize: () => ESTIMATED_PX[mode],
    overscan: OUT_OF_VIEW,
    getItemKey: useCallback((index: number) => segments[index]?.id ?? index, [segments]),
    // The keyboard would be lost with the row that it stands in.
    rangeExtractor: (range) => {
      const shown = defaultRangeExtractor(range)
      // The list may have shrunk since the row got focus, hence the check against range.count.
      // With rows 10 to 20 shown and row 3 focused, the result is 3, 10, …, 20, sorted so that the
      // DOM order stays the reading order.
      const isHidden = focused !== undefined && focused < range.count && !shown.includes(focused)
      return isHidden ? [...shown, focused].sort((one, other) => one - other) : shown
    },
  })

  // Undefined without a match, and then the effect leaves the scroll position alone.
  const found = search.matches[search.current]
  // biome-ignore lint/correctness/useExhaustiveDependencies: another list of segments shows its first match, too.
  useEffect(() => {
    if (found !== undefined) virtualizer.scrollToIndex(found, { align: 'center' })
  }, [found, search.matches, segments, virtualizer])

  const rows = (
    <ol className="relative" style={{ height: virtualizer.getTotalSize() }}>
      {virtualizer.getVirtualItems().map(({ index, key, start }) => {
        const segment = segments[index]
        if (!segment) return null
        // A row without a match gets an empty term, so typing in the search doesn't change its
        // props and the memoized item needn't be drawn again.
        const isFound = search.matches.includes(index)
        return (
          <li
            key={key}
            ref={virtualizer.measureElement}
            data-index={index}
            aria-setsize={segments.length}
            aria-posinset={index + 1}
            className="absolute start-0 top-0 w-full"
            style={{ transform: `translateY(${start}px)` }}
          >
            <TranscriptSegmentItem
              {...{ segment, mode, showsTimecodes, actions }}
              isLast={index === segments.length - 1}
              isCopied={segment.id === copiedId}
              term={isFound ? search.term : ''}
              found={isFound ? (index === found ? 'current' : 'found') : undefined}
            />
          </li>
        )
      })}
    </ol>
  )
  // Until a row is pressed, the first segment stands in, so that the menu already wraps the rows
  // when the first press comes. The capture handler below sets the pressed row before the event
  // reaches the menu inside.
  const asked = segments[pressed ?? 0]
  return (
    <section
      ref={box}
      aria-label="Transcript segments"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it.
      tabIndex={0}
      className={cn(
        'max-h-[70dvh] overflow-y-auto overscroll-auto rounded-md outline-none focus-visible:ring-3 focus-visible:ring-primary/25',
        mode === 'text-only' && 'bg-fill-secondary',
      )}
      onFocus={(event) => setFocused(placeIn(event))}
      onBlur={() => setFocused(undefined)}
      onContextMenuCapture={(event) => setPressed(placeIn(event))}
    >
      {mode === 'text-only' || !asked ? (
        rows
      ) : (
        <NonEditableContextMenu
          sourceFeature="transcription"
          surfaceName="orvek-user/transcripts"
          contentSource={{ type: 'raw' }}
          contextData={{ content: asked.text }}
          suppressed={false}
          extraSections={[segmentMenuSection(asked, asked === segments.at(-1), actions)]}
        >
          {rows}
        </NonEditableContextMenu>
      )}
    </section>
  )
}
