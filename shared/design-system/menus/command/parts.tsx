/*
 * Wraps the list, empty state, group and separator of `cmdk` in the look of this design system,
 * and adds a shortcut label for rows. Each part takes `className` out of its props and joins it to
 * its own classes through `cn`, then spreads what is left, so a caller adds classes without losing
 * the defaults.
 */
import { cn } from '@quendal/design-system/cn'
import { MAX_HEIGHT_EXTENTS, type MaxHeightExtent } from '@quendal/design-system/extents'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { ownValue } from '@quendal/kit/own-value'
import { Command as Primitive } from 'cmdk'
import type { ComponentProps } from 'react'
import { useIsPicker } from './command'
import { scrollsInListAlone } from './scroll-in-list'

interface CommandListProps extends ComponentProps<typeof Primitive.List> {
  /** Takes the room that is left in a column. */
  fill?: boolean
  height?: 'palette'
  maxHeight?: MaxHeightExtent
}

/**
 * The order decides: `height` wins over `fill`, and `fill` over `maxHeight`. With none of them, or
 * a `maxHeight` that the table does not hold, the list stops at `max-h-75`.
 */
function heightClass({ fill, height, maxHeight }: CommandListProps): string {
  // The smaller bound counts: in a window 600px high that is 360px, in one 1000px high it is
  // 28rem, or 448px at a root size of 16px.
  if (height === 'palette') return 'max-h-[min(60dvh,28rem)]'
  return fill ? 'min-h-0 flex-1' : (ownValue(MAX_HEIGHT_EXTENTS, maxHeight) ?? 'max-h-75')
}

export function CommandList({ fill, height, maxHeight, className, ...props }: CommandListProps) {
  return (
    <Primitive.List
      className={cn(
        'scroll-py-1 overflow-y-auto overflow-x-hidden overscroll-contain outline-none',
        heightClass({ fill, height, maxHeight }),
        className,
      )}
      {...props}
    />
  )
}

export function CommandEmpty({ className, ...props }: ComponentProps<typeof Primitive.Empty>) {
  return (
    <Primitive.Empty
      className={cn('wrap-anywhere px-3 py-6 text-center text-muted-foreground text-sm', className)}
      {...props}
    />
  )
}

/**
 * Stands outside the component so that the same function serves all renders. On unmount it gets
 * null, and passes null on, which `scrollsInListAlone` ignores.
 */
const headingScrollsInListAlone = (group: Element | null) =>
  scrollsInListAlone(group?.querySelector('[cmdk-group-heading]') ?? null)

export function CommandGroup({ className, ref, ...props }: ComponentProps<typeof Primitive.Group>) {
  return (
    <Primitive.Group
      ref={useMergedRefs(headingScrollsInListAlone, ref)}
      className={cn(
        'p-1 *:[[cmdk-group-heading]]:truncate *:[[cmdk-group-heading]]:px-2 *:[[cmdk-group-heading]]:font-medium *:[[cmdk-group-heading]]:text-muted-foreground *:[[cmdk-group-heading]]:text-xs',
        useIsPicker() ? '*:[[cmdk-group-heading]]:py-1' : '*:[[cmdk-group-heading]]:py-1.5',
        className,
      )}
      {...props}
    />
  )
}

export function CommandSeparator({ className, ...props }: ComponentProps<typeof Primitive.Separator>) {
  return (
    <Primitive.Separator asChild {...props}>
      {/* A list box may hold only options and groups; the groups already say where they part. */}
      <div role="none" className={cn('-mx-1 h-px bg-border', className)} />
    </Primitive.Separator>
  )
}

/** It shows in whole or not at all: where it would cost the row its name, it slips onto a second line, out of sight. */
export function CommandShortcut({ className, children, ...props }: ComponentProps<'span'>) {
  // The pixel-wide `before` box holds the first line. When the text no longer fits beside it, it
  // wraps below, where the height of one line cuts it off. The huge shrink factor makes this label
  // give way before its neighbours do.
  const classes = cn(
    "ms-auto flex h-lh min-w-0 shrink-[99999] flex-wrap justify-end overflow-hidden text-muted-foreground text-xs tracking-widest before:h-full before:w-px before:content-['']",
    className,
  )
  return (
    <span className={classes} {...props}>
      <span className="shrink-0">{children}</span>
    </span>
  )
}
