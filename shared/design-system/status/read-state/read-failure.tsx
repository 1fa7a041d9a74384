/*
 * Fills the place of content whose read failed. A quiet answer becomes one muted line, and
 * everything else becomes an error notice whose words depend on whether the error tells anything.
 * The notice offers the caller's retry, or a reload of the page when there is none.
 */
import { Button } from '@quendal/design-system/button'
import { cn } from '@quendal/design-system/cn'
import { ErrorNotice, type ErrorNoticeProps, isSignedOutError } from '@quendal/design-system/errors'
import { ReloadPageButton } from '@quendal/design-system/reload'
import { RefreshCwGlyph } from '@quendal/icons/glyphs'
import { isQuietAnswer, QUIET_LINE } from '@quendal/kit/quiet-answer'
import { isFailure } from './read-state'

export interface ReadFailureProps extends Pick<ErrorNoticeProps, 'size' | 'state' | 'className'> {
  error?: unknown
  /** What was read, as sentences name it. */
  what?: string
  onRetry?: () => unknown
  /** Only this part is missing; the rest is shown. */
  partial?: boolean
}

/** Stands where the read would have been shown, and so says that an empty place is no answer. */
export function ReadFailure({
  error,
  what = 'this list',
  onRetry,
  className,
  size = 'compact',
  partial = false,
  state,
}: ReadFailureProps) {
  // This has to come before the notice is built: a quiet answer gets no button, even when a retry
  // was given.
  if (isQuietAnswer(error)) {
    return (
      <p role="status" className={cn('text-callout text-muted-foreground', className)}>
        {QUIET_LINE}
      </p>
    )
  }
  // True means failed with nothing more known, and null, false and an empty text tell nothing
  // either. Those cases get the sentence written below; a known error is handed on with no message
  // beside it.
  const isKnown = error !== true && isFailure(error)
  const unknownWords = partial
    ? `Only ${what} failed to load; the rest is shown.`
    : `The read for ${what} failed, so nothing here is an answer — not "empty".`
  return (
    <ErrorNotice
      size={size}
      title={`Couldn't load ${what}`}
      operation={`Load ${what}`}
      message={isKnown ? undefined : unknownWords}
      error={isKnown ? error : undefined}
      state={state ?? (isSignedOutError(error) ? 'signed-out' : undefined)}
      className={className}
      actions={onRetry ? <RetryButton onRetry={onRetry} /> : <ReloadPageButton />}
    />
  )
}

function RetryButton({ onRetry }: { onRetry: () => unknown }) {
  // The arrow keeps the click event from reaching the caller's retry as an argument.
  return (
    <Button type="button" variant="outline" size="compact" onClick={() => onRetry()}>
      <RefreshCwGlyph className="size-3.5" /> Try again
    </Button>
  )
}
