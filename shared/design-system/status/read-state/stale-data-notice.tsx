/*
 * Warns above a list that its read failed, in one of three wordings: a part is missing, the rows
 * may be out of date, or the list is empty because of the failure. The same facts go to the host
 * through the error actions, and a retry button follows when the caller gives a retry. The notice
 * keeps no state of its own, so the caller says whether a retry is running.
 */
import { Button } from '@quendal/design-system/button'
import { cn } from '@quendal/design-system/cn'
import { ErrorActions, useErrorRawDetailAllowed } from '@quendal/design-system/errors'
import { FAILURE_NOTICE_ATTR, MOTION_SPIN } from '@quendal/design-system/press'
import { RefreshCwGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { FALLBACK_ERROR_SENTENCE, peopleErrorSentence } from '@quendal/kit/error-sentences'

export interface StaleDataNoticeProps {
  /** Whether something of an earlier read is on screen. */
  hasData: boolean
  /**
   * Put into the middle of sentences, as in "Couldn't refresh orders", so it should read well
   * there.
   */
  what: string
  onRetry?: () => unknown
  /**
   * Disables the button, spins its glyph and changes its words to "Retrying…"; the caller has to
   * set it back when the read ends.
   */
  retrying?: boolean
  /** Why it failed; people read it as a sentence. */
  detail?: string
  /** Only this part is missing from what is shown. */
  partial?: boolean
  className?: string
}

/** Over content that could not be read again, or that lacks a part. */
export function StaleDataNotice({
  hasData,
  what,
  onRetry,
  retrying = false,
  detail,
  partial = false,
  className,
}: StaleDataNoticeProps) {
  const showsRaw = useErrorRawDetailAllowed()
  // Readers who may see raw details get the text as given, and others get a sentence made from it.
  // When that is merely the general fallback it is left out below, because it would add nothing.
  const sentence = detail && !showsRaw ? peopleErrorSentence(undefined, detail) : detail
  // Split in three so that the middle part can be set in bold. Partial is asked first and so wins
  // over hasData: for "orders" it reads "Couldn't load orders, so they are missing from the list
  // below", whether or not older rows are shown.
  const [before, strong, after] = partial
    ? [`Couldn't load ${what}, so `, 'they are missing', ' from the list below — everything else loaded.']
    : hasData
      ? [`Couldn't refresh ${what}. What you see below is the last version we loaded and `, 'may be out of date', '.']
      : [
          `Couldn't load ${what}, so this list is empty because the read failed — `,
          'not',
          ' because there is nothing here.',
        ]
  // The shown text and the host's facts differ on purpose of wording: the actions get the detail
  // as it was given, not the sentence made for readers. Their title says "refresh" only for rows
  // that are whole but old, while message and operation go by hasData alone.
  return (
    <div
      role="status"
      {...{ [FAILURE_NOTICE_ATTR]: '' }}
      className={cn(
        'flex min-w-0 flex-wrap items-center gap-x-3 gap-y-2 rounded-lg border border-warning/30 bg-warning/5 px-2.5 py-2 text-callout text-foreground',
        className,
      )}
    >
      {/* Glyph and text begin where those of an error do, and stand together however high the button is. */}
      <div className="flex min-w-0 flex-1 basis-60 gap-2">
        <TriangleAlertGlyph className="orvek-line-icon-sm text-warning-ink" />
        <p className="wrap-anywhere min-w-0">
          {before}
          <strong className="font-semibold">{strong}</strong>
          {after}
          {sentence && sentence !== FALLBACK_ERROR_SENTENCE && (
            <span className="text-muted-foreground"> ({sentence})</span>
          )}
        </p>
      </div>
      <ErrorActions
        title={`Couldn't ${hasData && !partial ? 'refresh' : 'load'} ${what}`}
        message={`Couldn't ${hasData ? 'refresh' : 'load'} ${what}${detail ? `: ${detail}` : '.'}`}
        operation={`${hasData ? 'Refresh' : 'Load'} ${what}`}
        details={partial ? { rows_on_screen_are_partial: true } : { rows_on_screen_are_stale: hasData }}
        source="inline"
        origin="design-system/StaleDataNotice"
      />
      {onRetry && (
        <Button
          type="button"
          variant="outline"
          size="compact"
          className="h-11 lg:h-7"
          disabled={retrying}
          onClick={() => onRetry()}
        >
          <RefreshCwGlyph className={cn('size-3.5', retrying && MOTION_SPIN)} />
          {retrying ? 'Retrying…' : 'Try again'}
        </Button>
      )}
    </div>
  )
}
