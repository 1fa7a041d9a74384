import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import { type ComponentProps, use } from 'react'
import { DialogCloseButton, HeaderCloseSlotProvider, useClaimsClose } from './close-slot'
import { WindowHandleContext } from './floating-window'
import { isHiddenHeader, splitHeaderClasses } from './header-classes'

interface ClaimingHeaderProps extends ComponentProps<'div'> {
  slot: string
  /** Lifts the button, so that its cross stands level with the title's first line. */
  liftClassName: string
}

/** A header that shows the close button when it is the first to ask for it. */
export function ClaimingHeader({ slot, liftClassName, className = '', children, ...props }: ClaimingHeaderProps) {
  const closeSlot = use(HeaderCloseSlotProvider)
  if (!useClaimsClose(isHiddenHeader(className) ? null : closeSlot)) {
    return (
      <div data-slot={slot} className={className} {...props}>
        {children}
      </div>
    )
  }
  // On phones the indent balances the button, so that centred text stays centred; large text needs that room itself.
  const { row, body, isHorizontal } = splitHeaderClasses(className)
  return (
    <div
      data-slot={slot}
      data-has-close=""
      className={cn('flex gap-2', isHorizontal ? 'items-center' : 'items-start', row)}
      {...props}
    >
      <div
        data-slot={`${slot}-body`}
        className={cn('min-w-0 flex-1', !isHorizontal && 'max-sm:ps-[clamp(0px,100vw-16rem,2.75rem)]', body)}
      >
        {children}
      </div>
      <DialogCloseButton className={cn('-me-[min(0.5rem,2.5vw)]', !isHorizontal && liftClassName)} />
    </div>
  )
}

/** Padding of its own, for a card that has none. */
const INSETS = {
  xs: 'p-2',
  top: 'px-4 pt-4',
  sm: 'p-3',
  tight: 'px-3 py-2',
  roomy: 'px-6 py-5',
  roomyTop: 'px-6 pt-6',
  compact: 'px-4 py-3',
  md: 'p-4',
  lg: 'p-6',
  row: 'px-5 py-3.5',
  bar: 'px-4 py-2',
}

interface DialogHeaderProps extends ComponentProps<'div'> {
  divided?: boolean
  inset?: WordOf<typeof INSETS>
}

export function DialogHeader({ divided, inset, className, ...props }: DialogHeaderProps) {
  const handle = use(WindowHandleContext)
  return (
    <ClaimingHeader
      slot="dialog-header"
      liftClassName="-mt-[min(0.75rem,3.75vw)] lg:-mt-1.5"
      className={cn(
        'flex shrink-0 flex-col gap-1.5 text-center sm:text-start',
        divided && 'border-b pb-4',
        ownValue(INSETS, inset),
        handle && 'cursor-grab touch-none select-none active:cursor-grabbing',
        className,
      )}
      {...props}
      {...(handle && {
        'data-window-handle': '',
        onPointerDown(event) {
          props.onPointerDown?.(event)
          handle.onPointerDown(event)
        },
        onDoubleClick(event) {
          props.onDoubleClick?.(event)
          handle.onDoubleClick(event)
        },
      })}
    />
  )
}
