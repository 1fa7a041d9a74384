import { cn } from '@quendal/design-system/cn'
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { useId } from 'react'

/** The first reason that is not blank, for a button that several things can keep from working. */
export const firstBlockingReason = (reasons: readonly unknown[]): string | undefined =>
  reasons.find((reason): reason is string => typeof reason === 'string' && reason.trim() !== '')

interface GatedActionButtonProps extends Omit<ButtonProps, 'disabledReason'> {
  /** Why the button can't be pressed now. It stands beside the button. */
  reason?: string | null
  wrapperClassName?: string
  reasonClassName?: string
}

export function GatedActionButton({
  reason,
  wrapperClassName,
  reasonClassName,
  disabled,
  title,
  ...props
}: GatedActionButtonProps) {
  const blocking = firstBlockingReason([reason])
  const reasonId = `gated-action-reason-${useId()}`
  return (
    <span className={cn('inline-flex max-w-full flex-wrap items-center justify-end gap-2', wrapperClassName)}>
      {blocking !== undefined && (
        <span
          role="status"
          data-slot="gated-action-reason"
          id={reasonId}
          className={cn('wrap-anywhere min-w-0 text-footnote text-muted-foreground', reasonClassName)}
        >
          {blocking}
        </span>
      )}
      <Button
        {...props}
        // Switched off natively, it would drop the keyboard, and nobody could reach it to hear the reason.
        aria-disabled={disabled || blocking !== undefined || undefined}
        title={blocking ?? title}
        aria-describedby={blocking === undefined ? props['aria-describedby'] : reasonId}
      />
    </span>
  )
}
