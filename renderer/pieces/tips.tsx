import { cn } from '@quendal/design-system/cn'
import { clientLazy } from '@quendal/kit/lazy'
import type { ComponentProps } from 'react'
import type { KitTooltipProps } from './tooltip'

/** A control with its tooltip. The control is there at once; the tooltip's code loads with the first such control. */
export const KitTip = clientLazy<KitTooltipProps>(async () => (await import('./tooltip')).KitTooltip, {
  placeholder: ({ children }) => children,
})

interface DisabledIconButtonReasonProps extends ComponentProps<'span'> {
  reason: string
  shortcut?: string
}

/** A switched-off control gets neither pointer nor keyboard, so this takes both for it and says why it is off. */
export function DisabledIconButtonReason({ reason, shortcut, className, ...props }: DisabledIconButtonReasonProps) {
  return (
    <KitTip text={reason} shortcut={shortcut}>
      <span
        data-slot="icon-button-off"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the reason must be reachable by keyboard.
        tabIndex={0}
        className={cn('focus-ring inline-flex rounded-control', className)}
        {...props}
      />
    </KitTip>
  )
}
