import { ADMIN_DOOR_ATTR } from '@quendal/design-system/admin-door'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { errorMessageText, isTimedOutError, peopleErrorSentence } from '@quendal/kit/error-sentences'
import type { ReactNode } from 'react'
import { ErrorActions, type ErrorFacts, useErrorCardMenus, useErrorRawDetailAllowed } from './host-slots'
import { RetryButton } from './retry-button'
import { isSignedOutError } from './signed-out'

export interface ErrorNoticeProps extends Omit<ErrorFacts, 'message' | 'origin' | 'source'> {
  message?: string | null
  /** Stands in the place of "Try again". */
  actions?: ReactNode
  onRetry?: () => unknown
  size?: 'default' | 'compact' | 'inline'
  icon?: boolean
  /** Cuts an inline notice after two lines. */
  clamp?: boolean
  className?: string
  children?: ReactNode
}

/** What both forms of the notice are drawn from. */
interface Parts extends Pick<ErrorNoticeProps, 'title' | 'className' | 'children'> {
  sentence: string
  /** Title and sentence in one. */
  text: string
  rawDetail: string
  actionArea: ReactNode
  hostActions: ReactNode
}

/** A failure with its way out. Everyone reads a sentence; the raw text shows only where the host allows it. */
export function ErrorNotice({
  title,
  message: given,
  error,
  operation,
  records,
  unsavedInput,
  details,
  code,
  status,
  calls,
  state,
  actions,
  onRetry,
  size = 'default',
  icon = true,
  clamp = false,
  className,
  children,
}: ErrorNoticeProps) {
  const message = errorMessageText(given)
  const sentence = peopleErrorSentence(error, message, { code })
  const rawTexts = useErrorRawDetailAllowed() ? [message.trim(), errorMessageText(error).trim()] : []
  const parts: Parts = {
    title,
    sentence,
    text: title ? `${title}: ${sentence}` : sentence,
    rawDetail: [...new Set(rawTexts)].filter((raw) => raw && raw !== sentence).join('\n'),
    actionArea:
      actions ?? (onRetry && <RetryButton onRetry={onRetry} timedOut={isTimedOutError(error, message, code)} />),
    hostActions: (
      <ErrorActions
        {...{ title, operation, records, unsavedInput, details, code, status, calls }}
        message={sentence}
        error={error ?? (message && message.trim() !== sentence ? message : undefined)}
        source="inline"
        origin="design-system/ErrorNotice"
        state={state ?? (isSignedOutError(error) ? 'signed-out' : undefined)}
      />
    ),
    className,
    children,
  }
  return size === 'inline' ? (
    <InlineNotice {...parts} guidance={state === 'guidance'} clamp={clamp} />
  ) : (
    <BoxedNotice {...parts} compact={size === 'compact'} icon={icon} />
  )
}

function InlineNotice({ guidance, clamp, ...parts }: Parts & { guidance: boolean; clamp: boolean }) {
  return (
    // A paragraph may hold it.
    <span
      role="alert"
      data-error-notice=""
      className={cn(
        'flex min-w-0 flex-wrap items-center gap-x-2 gap-y-1 text-callout',
        guidance ? 'text-warning-ink' : 'text-destructive-ink',
        parts.className,
      )}
    >
      <span
        data-error-text=""
        title={parts.rawDetail || (clamp ? parts.text : undefined)}
        className={cn('wrap-anywhere min-w-0', clamp && 'line-clamp-2')}
      >
        {parts.title && (
          <span data-error-title="" className="font-medium">
            {parts.title}:{' '}
          </span>
        )}
        {parts.sentence}
      </span>
      {parts.children}
      {parts.actionArea}
      {parts.hostActions}
    </span>
  )
}

function BoxedNotice({ compact, icon, ...parts }: Parts & { compact: boolean; icon: boolean }) {
  const menus = useErrorCardMenus()
  const { title, children, rawDetail, actionArea, hostActions } = parts
  const hasExtras = [title, actionArea, children].some(isGiven)
  const card = { title: title || 'Error', text: parts.text }
  const notice = (
    <div
      role="alert"
      data-error-notice=""
      className={cn(
        'flex min-w-0 items-start rounded-lg border border-destructive/25 bg-destructive/5 text-start text-foreground',
        compact ? 'gap-2 px-2.5 py-2 text-footnote' : 'gap-2.5 p-3 text-body',
        parts.className,
      )}
    >
      {icon && (
        <TriangleAlertGlyph className={cn('text-destructive', compact ? 'orvek-line-icon-sm' : 'orvek-line-icon')} />
      )}
      <div className="wrap-anywhere flex min-w-0 flex-1 flex-col gap-0.5">
        {title && (
          <p data-error-title="" className="font-semibold">
            {title}
          </p>
        )}
        <p>
          {parts.sentence}
          {!hasExtras && hostActions}
        </p>
        {children}
        {rawDetail && <RawDetail text={rawDetail} />}
        {isGiven(actionArea) && <div className="mt-1.5 flex flex-wrap items-center gap-2">{actionArea}</div>}
      </div>
      <div className="-my-1 flex shrink-0 items-center gap-1 empty:hidden">
        {hasExtras && hostActions}
        {menus && (
          <HostBoundary what="error card menu button">
            <menus.Button {...card} className={compact ? 'size-6 min-h-6 min-w-6 p-0' : undefined} />
          </HostBoundary>
        )}
      </div>
    </div>
  )
  if (!menus) return notice
  return (
    <HostBoundary what="error card boundary" fallback={notice}>
      <menus.Boundary {...card}>{notice}</menus.Boundary>
    </HostBoundary>
  )
}

function RawDetail({ text }: { text: string }) {
  return (
    <details data-error-raw-detail="" className="mt-1 text-footnote text-muted-foreground">
      <summary {...ADMIN_DOOR_ATTR} className="focus-ring tap-floor w-fit cursor-pointer rounded-sm">
        Raw error (admin)
      </summary>
      <pre className="mt-1 whitespace-pre-wrap rounded-md bg-fill-secondary p-2 font-mono">{text}</pre>
    </details>
  )
}
