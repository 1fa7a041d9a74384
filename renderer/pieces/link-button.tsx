import { cn } from '@quendal/design-system/cn'
import { Slot } from 'radix-ui'
import type { ComponentProps } from 'react'

export interface KitLinkButtonProps extends ComponentProps<'button'> {
  asChild?: boolean
  /** It keeps the colour of the text around it until it is hovered or focused. */
  quiet?: boolean
}

/** A press in the middle of a text. */
export function KitLinkButton({ asChild, quiet = false, type = 'button', className, ...props }: KitLinkButtonProps) {
  const Element = asChild ? Slot.Root : 'button'
  return (
    <Element
      type={asChild ? undefined : type}
      data-slot="link-button"
      data-quiet={quiet ? '' : undefined}
      data-touch-exempt=""
      className={cn(
        'focus-ring inline cursor-pointer rounded-xs text-start disabled:pointer-events-none disabled:text-label-tertiary',
        quiet
          ? 'underline-offset-2 hover:text-tint hover:underline focus-visible:text-tint focus-visible:underline'
          : 'text-tint hover:brightness-125 active:brightness-90',
        className,
      )}
      {...props}
    />
  )
}
