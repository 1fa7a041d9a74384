import { flag } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/button'

/** It comes with the notice, not on demand: it is needed most when nothing can be loaded. */
export function RetryButton({ onRetry, timedOut }: { onRetry: () => unknown; timedOut?: boolean }) {
  return (
    <Button
      type="button"
      size="sm"
      variant="outline"
      className="h-auto min-h-8 whitespace-normal text-foreground"
      data-error-retry={flag(timedOut)}
      onClick={() => onRetry()}
    >
      Try again
    </Button>
  )
}
