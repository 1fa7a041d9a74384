/*
 * Draws a line one pixel thick that assistive technology ignores unless `decorative` is false.
 */
import { cn } from '@quendal/design-system/cn'
import { Separator as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

/**
 * The orientation is read but left in `props`, because Radix needs it too. Without one the line is
 * horizontal.
 */
export function Separator({ className, decorative = true, ...props }: ComponentProps<typeof Primitive.Root>) {
  return (
    <Primitive.Root
      data-slot="separator"
      decorative={decorative}
      className={cn(
        'shrink-0 bg-border',
        props.orientation === 'vertical' ? 'w-px self-stretch' : 'h-px w-full',
        className,
      )}
      {...props}
    />
  )
}
