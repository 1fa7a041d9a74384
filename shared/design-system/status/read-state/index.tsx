import { Button } from '@quendal/design-system/control-button'

export interface ReadStatus {
  readonly status: string
  readonly error?: unknown
  onRetry?(): unknown
  /** What was read, as "Couldn't refresh …" names it. */
  readonly what?: string
}

/** Over content that could not be read again: it may be out of date. */
export function ReadStatusNotice({ read, className }: { read: ReadStatus; className?: string }) {
  const { status, onRetry, what = 'this list' } = read
  if (status !== 'error') return null
  return (
    <div role="status" className={className}>
      Couldn't refresh {what}. What you see below is the last version we loaded and may be out of date.{' '}
      {onRetry && (
        <Button size="sm" onClick={() => onRetry()}>
          Try again
        </Button>
      )}
    </div>
  )
}
