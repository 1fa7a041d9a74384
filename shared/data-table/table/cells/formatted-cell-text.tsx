/*
 * Shows a formatted result in one of three ways: a muted mark for an empty one, the text for one
 * that fits, and underlined text with the reason as its title for one that doesn't.
 */
import { cn } from '@quendal/design-system/cn'
import type { FormattedValue } from '@quendal/design-system/value-formats'
import { useIsClient } from '@quendal/kit/lazy'
import { NO_VALUE } from '@quendal/kit/no-value'

const UNFIT = 'This value does not fit the format this column declares.'

interface FormattedCellTextProps {
  result: FormattedValue
  /** Over as many lines as it takes. */
  wrap?: boolean
}

/** A value as its column's format shows it. */
export function FormattedCellText({ result, wrap = false }: FormattedCellTextProps) {
  const isClient = useIsClient()
  const { ok, text, empty, hydrationText = text, reason = UNFIT } = result
  if (empty) return <span className="text-muted-foreground">{NO_VALUE}</span>
  const lines = wrap ? 'wrap-anywhere whitespace-normal' : 'truncate'
  // The server and the first client draw must give the same text, or React finds a hydration
  // mismatch, so hydrationText stands until isClient is true.
  if (ok) return <span className={cn('block min-w-0', lines)}>{isClient ? text : hydrationText}</span>
  return (
    <span
      title={reason}
      className={cn('block min-w-0 underline decoration-warning decoration-dotted underline-offset-4', lines)}
    >
      {text}
    </span>
  )
}
