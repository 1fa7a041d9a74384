/*
 * Shows a spinner, alone or with a message, and by default centres it in the room its parent
 * gives.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { BusyGlyph } from '@quendal/design-system/press/busy-glyph'
import { ownValue } from '@quendal/kit/own-value'
import type { ReactNode } from 'react'

const SIZES = { xs: 'size-3', sm: 'size-4', md: 'size-6', lg: 'size-8' }

export interface SuspenseLoaderProps {
  /**
   * Missing or unknown gives "sm".
   */
  size?: WordOf<typeof SIZES>
  centered?: boolean
  message?: ReactNode
  /** For the spinner. */
  className?: string
}

export function SuspenseLoader({ size, centered = true, message, className }: SuspenseLoaderProps) {
  const looks = [ownValue(SIZES, size) ?? SIZES.sm, 'text-disabled-foreground']
  // The spinner carries a name only when it stands alone. Beside a message it has none, because
  // the status text already says what is waited for.
  const spinner = <BusyGlyph looks={looks} label={message ? undefined : 'Loading'} className={className} />
  const loader = message ? (
    <span role="status" aria-live="polite" className="inline-flex items-center gap-2 text-muted-foreground">
      {spinner}
      {message}
    </span>
  ) : (
    spinner
  )
  return centered ? <div className="flex size-full min-h-8 items-center justify-center">{loader}</div> : loader
}
