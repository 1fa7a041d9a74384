import { Spinner } from '@quendal/design-system/spinner'
import type { ReactNode } from 'react'
import { ReadFailure } from './read-failure'
import type { ReadState } from './read-state'
import { StaleDataNotice } from './stale-data-notice'

export interface ReadGateProps extends Partial<Omit<ReadState, 'hasData'>> {
  /** The properties beside it win over what it says. */
  read?: ReadState
  /** Nothing of an earlier read can be shown. */
  isEmpty?: boolean
  /** Stands where an answered read found nothing. */
  empty?: ReactNode
  loading?: ReactNode
  children?: ReactNode
}

/** Shows what was read, or says why it can't: nobody takes a failed read for an empty list. */
export function ReadGate({ read, isEmpty = false, empty, loading, children, ...given }: ReadGateProps) {
  const status = given.status ?? read?.status ?? 'ready'
  const what = given.what ?? read?.what ?? 'this list'
  const onRetry = given.onRetry ?? read?.onRetry
  const error = given.error ?? read?.error ?? true

  if (status === 'error') {
    if (isEmpty) return <ReadFailure error={error} what={what} onRetry={onRetry} />
    return (
      <>
        <FailedRefresh error={error} what={what} onRetry={onRetry} />
        {children}
      </>
    )
  }
  if (!isEmpty) return children
  if (status !== 'loading') return empty
  return (
    loading ?? (
      <div role="status" aria-busy="true" className="flex items-center gap-2 py-2 text-callout text-muted-foreground">
        <Spinner size="sm" /> Loading {what}…
      </div>
    )
  )
}

interface FailedRefreshProps {
  error: unknown
  what: string
  onRetry?: () => unknown
  className?: string
}

function FailedRefresh({ error, what, onRetry, className }: FailedRefreshProps) {
  if (onRetry) return <StaleDataNotice hasData what={what} onRetry={onRetry} className={className} />
  return <ReadFailure error={error} what={what} className={className} />
}

/** A gate for content that can't be shown in part: it appears once the read is answered. */
export function WholeReadGate({ children, ...props }: Pick<ReadGateProps, 'read' | 'loading' | 'children'>) {
  return <ReadGate {...props} isEmpty empty={children} />
}

/** For content that is shown beside its read: a word when that failed, else nothing. */
export function ReadStatusNotice({ read, className }: { read: ReadState; className?: string }) {
  if (read.status !== 'error') return null
  const { error = true, what = 'this list', onRetry } = read
  return <FailedRefresh error={error} what={what} onRetry={onRetry} className={className} />
}
