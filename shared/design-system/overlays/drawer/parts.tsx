/*
 * The pieces that go inside a drawer: header, scrolling body, footer, title and description. Each
 * one merges its own classes with the caller's and passes the other props on, while the words for
 * sizes and gaps are looked up in small tables. Header and footer keep their height, and the body
 * takes what is left and scrolls. Title and description stand on vaul's own parts, which name and
 * describe the dialog for assistive technology.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { DESCRIPTION_CLASS, TITLE_CLASS, TITLE_ROW_CLASS, TITLE_SIZES } from '@quendal/design-system/dialog/texts'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentProps } from 'react'
import { Drawer as Primitive } from 'vaul'

const INSETS = { compact: 'py-3', tight: 'px-3 py-2' }
const GAPS = { sm: 'gap-2', xs: 'gap-1' }
const BOTTOMS = { xs: 'pb-2', tight: 'pb-1' }

interface DrawerHeaderProps extends ComponentProps<'div'> {
  inset?: WordOf<typeof INSETS>
  gap?: WordOf<typeof GAPS>
  bottom?: WordOf<typeof BOTTOMS>
  divided?: boolean
}

export function DrawerHeader({ inset, gap, bottom, divided, className, ...props }: DrawerHeaderProps) {
  // Right after a handle the header drops its top padding, as the handle has already made that
  // room. This only works while the two are direct neighbours.
  const classes = cn(
    'grid shrink-0 content-start gap-1.5 p-4 text-center sm:text-start [[data-slot=drawer-handle]+&]:pt-0',
    [ownValue(INSETS, inset), ownValue(GAPS, gap), ownValue(BOTTOMS, bottom)],
    divided && 'border-b',
    className,
  )
  return <div data-slot="drawer-header" className={classes} {...props} />
}

export function DrawerBody({ className, ...props }: ComponentProps<'div'>) {
  // Without `min-h-0` a flex item does not shrink below its content, and a long body would push
  // the footer out instead of scrolling.
  const classes = cn('min-h-0 min-w-0 flex-1 overflow-y-auto overscroll-contain', className)
  return <div data-slot="drawer-body" className={classes} {...props} />
}

export function DrawerFooter({ className, ...props }: ComponentProps<'div'>) {
  // `mt-auto` moves the footer to the far end when the content is short. The lower padding is the
  // larger of the two values: with a safe area of 34px it is 34px, with none it is 1rem.
  const classes = cn('mt-auto flex shrink-0 flex-col gap-2 p-4 pb-[max(1rem,env(safe-area-inset-bottom))]', className)
  return <div data-slot="drawer-footer" className={classes} {...props} />
}

interface DrawerTitleProps extends ComponentProps<typeof Primitive.Title> {
  size?: WordOf<typeof TITLE_SIZES>
  row?: boolean
}

export function DrawerTitle({ size, row, className, ...props }: DrawerTitleProps) {
  // Without a known `size` the title is drawn in `lg`.
  const classes = cn(TITLE_CLASS, ownValue(TITLE_SIZES, size) ?? TITLE_SIZES.lg, row && TITLE_ROW_CLASS, className)
  return <Primitive.Title data-slot="drawer-title" className={classes} {...props} />
}

export function DrawerDescription({ className, ...props }: ComponentProps<typeof Primitive.Description>) {
  return (
    <Primitive.Description data-slot="drawer-description" className={cn(DESCRIPTION_CLASS, className)} {...props} />
  )
}
