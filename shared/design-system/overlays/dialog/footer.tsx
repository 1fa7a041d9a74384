/*
 * Draws the actions at the end of a dialog: a reversed column on narrow screens, so the last child
 * stands on top, and a wrapping row pushed to the end from the `sm` breakpoint. `inset` and
 * `safeArea` set custom properties instead of padding.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { keepNoticesOff } from '@quendal/design-system/notice-cards/room-below-notices'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentProps } from 'react'

/** Padding of its own, for a card that has none. */
const INSETS = { sm: '[--footer-pad:0.75rem]', md: '[--footer-pad:1rem]', lg: '[--footer-pad:1.5rem]' }

export interface DialogFooterProps extends ComponentProps<'div'> {
  divided?: boolean
  inset?: WordOf<typeof INSETS>
  safeArea?: boolean
}

/** Sticks to the bottom of the scrolling card; `dialog.css` has its geometry. */
export function DialogFooter({ divided, inset, safeArea, className, ref, ...props }: DialogFooterProps) {
  // The merged ref hands the element to both `keepNoticesOff` and the caller. `props` come last,
  // so a `data-slot` of the caller's replaces this one.
  return (
    <div
      ref={useMergedRefs(keepNoticesOff, ref)}
      data-slot="dialog-footer"
      className={cn(
        'orvek-dialog-footer flex flex-col-reverse gap-2 sm:flex-row sm:flex-wrap sm:justify-end',
        divided && 'border-t',
        ownValue(INSETS, inset),
        safeArea && '[--footer-safe-area:env(safe-area-inset-bottom,0px)]',
        className,
      )}
      {...props}
    />
  )
}
