/*
 * Draws the two notes for a failed read: one in the place of the rows, one above rows that are
 * still shown. Both look for a sentence that fits the error, and both pass the error through
 * detailsOf, so that a signed-out person gets a state in place of the details. The retry button
 * appears only where onRetry is given.
 */
import { ErrorBox, isSignedOutError } from '@quendal/design-system/errors'
import { RetryButton } from '@quendal/design-system/errors/retry-button'
import { FAILURE_NOTICE_ATTR } from '@quendal/design-system/press'
import { TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { errorSentenceOf } from '@quendal/kit/error-sentences'

interface ReadNoteProps {
  error?: unknown
  /** What was read, such as "records". */
  what: string
  onRetry?(): unknown
}

const ORIGIN = 'design-system/OrvekDataTable'

/** Who is signed out needs to sign in, and nobody the details of it. */
const detailsOf = (error: unknown) => (isSignedOutError(error) ? { state: 'signed-out' as const } : { error })

/** Stands in the place of rows that could not be read, which must not look like none. */
export function ReadFailureNote({ error, what, onRetry }: ReadNoteProps) {
  // Where there is no sentence for the error, a text of our own steps in. The message names what
  // was read, while the text inside the box leaves that to the title.
  const sentence = errorSentenceOf(error)
  const title = `Couldn't load ${what}`
  return (
    <div
      data-orvek-table-read-failure=""
      {...{ [FAILURE_NOTICE_ATTR]: '' }}
      className="flex flex-col items-center gap-2 px-4 py-8 text-center"
    >
      <ErrorBox
        as="div"
        title={title}
        message={sentence ?? `The read for ${what} failed, so nothing here is an answer — not "empty".`}
        operation={`Load ${what}`}
        origin={ORIGIN}
        {...detailsOf(error)}
        className="wrap-anywhere flex flex-col items-center gap-1"
      >
        <strong className="font-semibold">{title}</strong>
        <span className="text-muted-foreground">
          {sentence ?? 'The read failed, so nothing here is an answer — not "empty".'}
        </span>
      </ErrorBox>
      {onRetry && <RetryButton onRetry={onRetry} />}
    </div>
  )
}

/** Above rows of an earlier read, which could not be refreshed. */
export function StaleReadNote({ error, what, onRetry }: ReadNoteProps) {
  // Here the sentence only adds to the text, in parentheses, and replaces nothing: that the rows
  // may be out of date has to be said whatever the error was.
  const sentence = errorSentenceOf(error)
  // Holds for rows that are on the screen, so it must not be used where none were loaded.
  const told = `Couldn't refresh ${what}. What you see is the last version loaded and may be out of date.`
  return (
    <div
      data-orvek-table-stale=""
      {...{ [FAILURE_NOTICE_ATTR]: '' }}
      className="flex min-w-0 flex-wrap items-center gap-x-3 gap-y-2 rounded-lg border border-warning/30 bg-warning/5 px-3 py-2"
    >
      <TriangleAlertGlyph className="size-4 shrink-0 text-warning-ink" />
      <ErrorBox
        as="div"
        title={`Couldn't refresh ${what}`}
        message={sentence ? `${told} (${sentence})` : told}
        operation={`Refresh ${what}`}
        origin={ORIGIN}
        {...detailsOf(error)}
        className="wrap-anywhere min-w-0 flex-1 basis-60"
      />
      {onRetry && <RetryButton onRetry={onRetry} />}
    </div>
  )
}
