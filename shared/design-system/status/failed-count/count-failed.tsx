import { Button } from '@quendal/design-system/button'
import { cn } from '@quendal/design-system/cn'
import { COUNT_FAILED_TEXT, COUNT_RETRY_TEXT, unavailableCountLabel } from './count-read'

export interface CountFailedProps {
  /** What is counted. */
  label: string
  onRetry?: () => unknown
  className?: string
}

/** Stands in the place of a number that could not be read, which must not look like a zero. */
export function CountFailed({ label, onRetry, className }: CountFailedProps) {
  return (
    <span
      role="status"
      data-count-failed=""
      className={cn('inline-flex min-w-0 max-w-full items-center gap-1.5', className)}
    >
      <span
        role="img"
        aria-label={unavailableCountLabel(label)}
        className="min-w-0 truncate font-medium text-callout text-muted-foreground"
      >
        {COUNT_FAILED_TEXT}
      </span>
      {onRetry && (
        <Button type="button" variant="link" size="xs" onClick={() => onRetry()}>
          {COUNT_RETRY_TEXT}
        </Button>
      )}
    </span>
  )
}
