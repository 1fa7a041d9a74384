/*
 * Turns a refusal of the store into what a person reads, either as a boxed notice with a remedy
 * and ways out or as a single line. Both forms first look for an archived record and an archived
 * organization, which have wording of their own. For the rest, refusalOf and refusalLineText
 * supply the words, except that a timeout has one fixed sentence. The components keep no state:
 * what a button does comes from the caller, and a button without a callback isn't drawn.
 */
import { Alert, AlertDescription, AlertTitle } from '@quendal/design-system/alert'
import { flag } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/button'
import { cn } from '@quendal/design-system/cn'
import { ErrorBox } from '@quendal/design-system/errors'
import { isTimedOutError, TIMED_OUT_SENTENCE } from '@quendal/kit/error-sentences'
import {
  ARCHIVED_RECORD_SENTENCE,
  archivedOrganizationOf,
  isArchivedRecordRefusal,
  type RecordsError,
} from '@quendal/records'
import type { ReactNode } from 'react'
import { refusalLineText, refusalOf } from '../refusals'

/** A notice can stand anywhere, so its title is none of the page's headings. */
const NoticeTitle = ({ children }: { children: ReactNode }) => <AlertTitle role="presentation">{children}</AlertTitle>

export function ArchivedRecordLine({ className }: { className?: string }) {
  return (
    <p data-record-archived="" data-state="archived" className={cn('text-callout text-muted-foreground', className)}>
      {ARCHIVED_RECORD_SENTENCE}
    </p>
  )
}

export interface ArchivedOrganizationNoticeProps {
  organizationId: string
  error?: unknown
  className?: string
}

/**
 * Used as the alert's title, in the facts for the host and at the start of the short line, so the
 * three agree.
 */
const ARCHIVED_ORGANIZATION = 'This organization is archived'

export function ArchivedOrganizationNotice({ organizationId, error, className }: ArchivedOrganizationNoticeProps) {
  return (
    <Alert
      variant="destructive"
      errorFacts={{
        message: ARCHIVED_ORGANIZATION,
        title: ARCHIVED_ORGANIZATION,
        error,
        origin: 'records-ui/ArchivedOrganizationNotice',
      }}
      data-refusal-notice=""
      data-archived-organization={organizationId}
      className={className}
    >
      <NoticeTitle>{ARCHIVED_ORGANIZATION}</NoticeTitle>
      <AlertDescription>
        <p>
          Nothing was deleted. Everything here comes back the moment an owner of the organization, or a super admin,
          restores it.
        </p>
        <p data-restore-who="">Ask an owner of this organization to restore it.</p>
      </AlertDescription>
    </Alert>
  )
}

export interface RefusalNoticeProps {
  error: RecordsError
  className?: string
  /** Further ways out, under the remedy. */
  actions?: ReactNode
  /**
   * Each of these three callbacks brings its own button when it is given. It is called without the
   * click event, so a function with optional parameters can be handed in as it is.
   */
  onRetry?: () => unknown
  onKeepEditing?: () => unknown
  onDiscard?: () => unknown
  /** Something keeps the person from going on, but nothing has failed. */
  warning?: boolean
}

/**
 * Takes off one full stop at the end, so that a sentence can be compared with a title: "That
 * already exists." becomes "That already exists".
 */
const withoutFullStop = (sentence: string) => sentence.replace(/\.$/, '')

/** What was refused, in words, with what to do next. Codes and names of the store stay on the element, for engineers. */
export function RefusalNotice({
  error,
  className,
  actions,
  onRetry,
  onKeepEditing,
  onDiscard,
  warning = false,
}: RefusalNoticeProps) {
  // The two archived cases return early, and with them the actions, the ways out and the warning
  // look are dropped. A caller can't count on its buttons being shown for such an error.
  if (isArchivedRecordRefusal(error)) return <ArchivedRecordLine className={className} />
  const organizationId = archivedOrganizationOf(error)
  if (organizationId) {
    return <ArchivedOrganizationNotice organizationId={organizationId} error={error} className={className} />
  }
  const refusal = refusalOf(error)
  const isTimeout = isTimedOutError(error)
  const sentence = isTimeout ? TIMED_OUT_SENTENCE : refusal.sentence
  // Decides which text is the title. When it is true the sentence takes that place and the
  // refusal's own title isn't shown. A timeout counts as such a case, so its fixed sentence stands
  // alone at the top instead of under a general title.
  const storeSaid = isTimeout || refusal.storeSaid
  const { title, remedy, forEngineers } = refusal
  // The order here is the order on the page. Entries without a callback are filtered out, and when
  // none is left the row of buttons is left out too.
  const ways = [
    { label: 'Try again', onClick: onRetry, 'data-refusal-retry': '' },
    { label: 'Keep editing', onClick: onKeepEditing, 'data-refusal-keep-editing': '' },
    { label: 'Discard', onClick: onDiscard, 'data-refusal-discard': '' },
  ].filter(({ onClick }) => onClick)
  // A warning carries no errorFacts, which keeps it from being told to the host as a failure.
  // Empty values for the data attributes become undefined, so React leaves the attribute off. The
  // sentence is repeated in the body when the title is a different text: for the title "That
  // already exists" and the sentence "That already exists." nothing is added.
  return (
    <Alert
      variant={warning ? 'warning' : 'destructive'}
      {...(!warning && { errorFacts: { message: sentence, title, error, origin: 'records-ui/RefusalNotice' } })}
      data-refusal-notice=""
      data-for-engineers={forEngineers || undefined}
      data-sqlstate={error.sqlstate || undefined}
      className={cn('wrap-anywhere', className)}
    >
      <NoticeTitle>{storeSaid ? sentence : title}</NoticeTitle>
      <AlertDescription className="text-foreground">
        {!storeSaid && withoutFullStop(sentence) !== title && <p>{sentence}</p>}
        {remedy && <p>{remedy}</p>}
        {actions}
        {ways.length > 0 && (
          <div data-refusal-doors="" className="mt-2 flex flex-wrap gap-2">
            {ways.map(({ label, onClick, ...mark }) => (
              <Button key={label} type="button" variant="outline" size="compact" {...mark} onClick={() => onClick?.()}>
                {label}
              </Button>
            ))}
          </div>
        )}
      </AlertDescription>
    </Alert>
  )
}

export interface RefusalLineProps {
  error: RecordsError
  className?: string
  /** Offered after a timeout, which may pass. */
  onRetry?: () => unknown
}

/**
 * The short form of RefusalNotice. It shows no separate remedy, and a retry needs both a timeout
 * and a callback: for any other error onRetry is ignored.
 */
export function RefusalLine({ error, className, onRetry }: RefusalLineProps) {
  if (isArchivedRecordRefusal(error)) return <ArchivedRecordLine className={className} />
  const isTimeout = isTimedOutError(error)
  // The archived organization is asked about before the timeout, as in the notice, so its text
  // wins if both should hold.
  const text = archivedOrganizationOf(error)
    ? `${ARCHIVED_ORGANIZATION}. An owner can restore it.`
    : isTimeout
      ? TIMED_OUT_SENTENCE
      : refusalLineText(error)
  return (
    <div className={cn('flex flex-wrap items-center gap-2', className)}>
      <ErrorBox
        data-refusal-line=""
        data-for-engineers={refusalOf(error).forEngineers || undefined}
        message={text}
        error={error}
        origin="records-ui/RefusalLine"
        className="wrap-anywhere min-w-0 text-callout text-destructive-ink"
      >
        {/* As an element, since a text would be put into other words once more. */}
        <span>{text}</span>
      </ErrorBox>
      {isTimeout && onRetry && (
        <Button
          type="button"
          variant="outline"
          size="compact"
          data-refusal-retry={flag(true)}
          onClick={() => onRetry()}
        >
          Try again
        </Button>
      )}
    </div>
  )
}
