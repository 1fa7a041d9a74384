/*
 * Puts a whole drawer together: portal, scrim and panel, with a handle where one is wanted. The
 * edge comes from the context that the drawer's root fills, and decides the placement, which table
 * of sizes is read and on which side of the children the handle stands. The panel's behaviour is
 * left to the content primitive, which gets the props that are not used up here. So these parts
 * belong inside a `Drawer`; outside it, the context falls back to the bottom edge.
 */
import type { Word, WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { DialogRootContext } from '@quendal/design-system/dialog/contexts'
import { SCRIM_CLASS, SCRIMS } from '@quendal/design-system/dialog/sizes'
import { createWindowPortal } from '@quendal/design-system/dialog/window-portal'
import { TEXTURED_CLASS, WINDOW_SURFACE_CLASS } from '@quendal/design-system/layers/surfaces'
import { isVertical } from '@quendal/design-system/tip-placement/boxes'
import { ownValue } from '@quendal/kit/own-value'
import { type ComponentProps, use } from 'react'
import { Drawer as Primitive } from 'vaul'
import { DrawerContentPrimitive, type DrawerContentPrimitiveProps, phoneSheetMark } from './content-primitive'
import { DrawerContext, useDrawerDirection } from './root'

const PLACEMENTS = {
  bottom: 'inset-x-0 bottom-0 mx-auto mt-24 flex-col rounded-t-[0.625rem] border-t pb-[env(safe-area-inset-bottom)]',
  top: 'inset-x-0 top-0 mx-auto mb-24 flex-col rounded-b-[0.625rem] border-b pt-[env(safe-area-inset-top)]',
  left: 'inset-y-0 left-0 flex-row rounded-r-[0.625rem] border-r sm:mr-24',
  right: 'inset-y-0 right-0 flex-row rounded-l-[0.625rem] border-l sm:ml-24',
}

/**
 * The adaptive size is only a limit, so the content decides up to it; the full size is a fixed
 * height. The keys must match those of `WIDTHS`, as one `size` word is looked up in either table.
 */
const HEIGHTS = { adaptive: 'max-h-[90dvh]', full: 'h-[92dvh]' }
const WIDTHS = { adaptive: 'max-w-[92vw]', full: 'w-[92vw] max-w-sm' }
const MAX_HEIGHTS = { md: 'max-h-[75dvh]', lg: 'max-h-[88dvh]' }

/**
 * It reads the same context that the drawer's root provides, and so learns from there whether the
 * drawer is open.
 */
export const DrawerPortal = createWindowPortal(DialogRootContext, Primitive.Portal)

/**
 * The given props are spread last: an `onClick` or `onMouseDown` passed in takes the place of the
 * one set here, and has to do its work too.
 */
export function DrawerOverlay({ className, ...props }: ComponentProps<typeof Primitive.Overlay>) {
  const { direction, phoneSheet } = use(DrawerContext)
  return (
    <Primitive.Overlay
      data-slot="drawer-overlay"
      data-phone-sheet={phoneSheetMark(phoneSheet)}
      // React would hand the click on to what stands around the drawer, such as a row that opens on a click.
      onClick={(event) => event.stopPropagation()}
      // A window that was opened from the drawer stays open, and so keeps the keyboard.
      onMouseDown={(event) => event.preventDefault()}
      className={cn(SCRIM_CLASS, isVertical(direction) ? 'bg-(--orvek-overlay-scrim-drawer)' : SCRIMS.dim, className)}
      {...props}
    />
  )
}

export interface DrawerContentProps extends DrawerContentPrimitiveProps {
  /**
   * Measured across the edge: `full` is 92% of the viewport's height at the top or bottom, but 92%
   * of its width, up to a limit, at the sides.
   */
  size?: WordOf<typeof HEIGHTS>
  /** By default at the top and bottom edges. */
  showHandle?: boolean
  textured?: boolean
  maxHeight?: WordOf<typeof MAX_HEIGHTS>
  minHeight?: Word<'half'>
  maxWidth?: Word<'lg'>
}

export function DrawerContent(own: DrawerContentProps) {
  // The direction has to be known before the props are taken apart, since the default of
  // `showHandle` depends on it.
  const direction = useDrawerDirection()
  const vertical = isVertical(direction)
  const { size, showHandle = vertical, textured, maxHeight, minHeight, maxWidth, className, children, ...props } = own
  // A missing or unknown `size` ends at `adaptive` below, whereas a missing `maxHeight` adds no
  // class at all.
  const sizes = vertical ? HEIGHTS : WIDTHS
  // It stands before the children, but after them in a top drawer, where the lower edge is the one
  // that faces the page. When it is not wanted, this is false and React draws nothing.
  const handle = showHandle && (
    <div
      aria-hidden
      data-slot="drawer-handle"
      // Else a pull would select the text that the pointer passes: `user-select` only keeps the handle itself out.
      onMouseDown={(event) => event.preventDefault()}
      className={cn('flex min-h-11 shrink-0 cursor-grab items-center justify-center', vertical ? 'w-full' : 'w-6')}
    >
      <div className={cn('rounded-full bg-foreground/20', vertical ? 'h-1 w-25' : 'h-25 w-1')} />
    </div>
  )
  return (
    <DrawerPortal>
      <DrawerOverlay />
      <DrawerContentPrimitive
        data-slot="drawer-content"
        className={cn(
          'fixed z-[10000] flex shadow-(--orvek-shadow-window)',
          WINDOW_SURFACE_CLASS,
          PLACEMENTS[direction],
          ownValue(sizes, size) ?? sizes.adaptive,
          ownValue(MAX_HEIGHTS, maxHeight),
          minHeight === 'half' && 'min-h-[50dvh]',
          maxWidth === 'lg' && 'max-w-lg',
          textured && TEXTURED_CLASS,
          className,
        )}
        {...props}
      >
        {direction !== 'top' && handle}
        {children}
        {direction === 'top' && handle}
      </DrawerContentPrimitive>
    </DrawerPortal>
  )
}
