/*
 * Shows how many rows of a table are visible and a button that asks for more. The caller keeps the
 * numbers and the flags; nothing is stored here.
 */
import { Button } from '@quendal/design-system/button'
import { cn } from '@quendal/design-system/cn'
import { BusyGlyph } from '@quendal/design-system/press/busy-glyph'
import { formatCount } from '@quendal/kit/format'

export interface ShowMoreRowProps {
  shown: number
  total?: number | null
  busy?: boolean
  /** The rows still answer the question before, and so would their count. */
  isSettling?: boolean
  /** False leaves the count alone. */
  hasMore?: boolean
  /**
   * Called without the click event, and its result is not used.
   */
  onShowMore(): unknown
  compact?: boolean
}

/**
 * 1200 and 4800 give "1,200 of 4,800", while 3 without a total gives "3 shown". A total of 0 still
 * counts as known.
 */
const countWords = (shown: number, total: number | null | undefined) =>
  total == null ? `${formatCount(shown)} shown` : `${formatCount(shown)} of ${formatCount(total)}`

/** The foot of a short table that has more rows to give. */
export function ShowMoreRow({
  shown,
  total,
  busy = false,
  isSettling = false,
  hasMore = true,
  onShowMore,
  compact = false,
}: ShowMoreRowProps) {
  // The count has the status role only while settling, so it isn't a live region at other times.
  // Settling doesn't disable the button; only busy does, and it adds the spinner.
  return (
    <div
      data-orvek-table-footer="true"
      data-orvek-table-show-more="true"
      className="flex flex-wrap items-center gap-2 text-muted-foreground text-xs"
    >
      <span role={isSettling ? 'status' : undefined} className="tabular-nums">
        <bdi>{isSettling ? 'Updating…' : countWords(shown, total)}</bdi>
      </span>
      {hasMore && (
        <Button
          type="button"
          variant="ghost"
          size="sm"
          className={cn('px-2 text-xs', compact ? 'h-6' : 'h-8')}
          disabled={busy}
          onClick={() => onShowMore()}
        >
          {busy && <BusyGlyph className="orvek-button-phase size-3.5" />}
          Show more
        </Button>
      )}
    </div>
  )
}
