/*
 * Builds a panel that slides in from an edge of the window, or stands in its centre, out of the
 * dialog's root, portal, scrim and content. `Sheet` holds the open state and whether it is modal;
 * `SheetContent` reads the latter and decides on scrim, layer and close button. The button's slot
 * is handed down to the children, so that a header can take it, and otherwise the content draws a
 * row for it. Title, description and footer are styled parts to be put inside.
 */
import { knownWord, type Word, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { DialogCloseRow, HeaderCloseSlotProvider, useCloseButtonSlot } from '@quendal/design-system/dialog/close-slot'
import { DialogContentPrimitive } from '@quendal/design-system/dialog/content-primitive'
import { DialogRootContext, useDialogModal } from '@quendal/design-system/dialog/contexts'
import { ClaimingHeader } from '@quendal/design-system/dialog/header'
import { type DialogProps, DialogRoot, DialogTrigger } from '@quendal/design-system/dialog/root'
import { DIALOG_PADDINGS, SCRIM_CLASS, SCRIMS } from '@quendal/design-system/dialog/sizes'
import { DESCRIPTION_CLASS, TITLE_CLASS, TITLE_ROW_CLASS } from '@quendal/design-system/dialog/texts'
import { createWindowPortal } from '@quendal/design-system/dialog/window-portal'
import { MOTION_OVERLAY, MOTION_SHEET } from '@quendal/design-system/layers/motion'
import { WINDOW_SURFACE_CLASS } from '@quendal/design-system/layers/surfaces'
import { ownValue } from '@quendal/kit/own-value'
import { Dialog as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

const SIDES = {
  top: 'inset-x-0 top-0 max-h-dvh border-b',
  bottom: 'inset-x-0 bottom-0 max-h-dvh border-t',
  left: 'inset-y-0 left-0 w-3/4 border-r sm:max-w-sm',
  right: 'inset-y-0 right-0 w-3/4 border-l sm:max-w-sm',
  center: 'inset-0 m-auto h-fit max-h-dvh w-fit max-w-full rounded-2xl border',
}

/**
 * These take effect from the `sm` breakpoint up; below it the width stays that of the side.
 */
const WIDTHS = {
  md: 'sm:w-full sm:max-w-md',
  lg: 'sm:w-full sm:max-w-lg',
  xl: 'sm:w-full sm:max-w-xl',
  '3xl': 'sm:w-full sm:max-w-3xl',
}

/**
 * The padding travels in `--dialog-pad`, which `sheetVariants` reads, so "md" sets the property to
 * 1rem rather than a padding class.
 */
const PADDINGS = { default: DIALOG_PADDINGS.default, md: 'gap-4 [--dialog-pad:1rem]', none: DIALOG_PADDINGS.none }

/**
 * A side that is missing, null or unknown gives "right". `SheetContent` relies on this and repeats
 * the same fallback for its motion.
 */
export function sheetVariants({ side }: { side?: WordOf<typeof SIDES> | null } = {}): string {
  return cn(
    'fixed z-50 flex flex-col overflow-y-auto overscroll-contain p-(--dialog-pad) shadow-(--orvek-shadow-window)',
    WINDOW_SURFACE_CLASS,
    PADDINGS.default,
    ownValue(SIDES, side) ?? SIDES.right,
  )
}

export function Sheet({ modal = true, ...props }: DialogProps) {
  return <DialogRoot {...props} modal={modal} />
}

export const SheetTrigger = DialogTrigger
export const SheetClose = Primitive.Close
/**
 * Tied to the dialog's root context, as `Sheet` is a `DialogRoot`; another context would part the
 * two.
 */
export const SheetPortal = createWindowPortal(DialogRootContext, Primitive.Portal)

export function SheetOverlay({ className, ...props }: ComponentProps<typeof Primitive.Overlay>) {
  return <Primitive.Overlay className={cn(SCRIM_CLASS, SCRIMS.dim, MOTION_OVERLAY, className)} {...props} />
}

export interface SheetContentProps extends ComponentProps<typeof Primitive.Content> {
  side?: WordOf<typeof SIDES>
  width?: WordOf<typeof WIDTHS>
  padding?: WordOf<typeof PADDINGS>
  hideCloseButton?: boolean
  /**
   * Matters to a modal sheet alone, since a non-modal one draws no scrim anyway.
   */
  hideOverlay?: boolean
  overlayClassName?: string
  animated?: boolean
}

export function SheetContent(own: SheetContentProps) {
  // The sheet's own words are taken out here, so that they do not pass with `props` to the
  // dialog's content.
  const {
    side,
    width,
    padding,
    hideCloseButton,
    hideOverlay,
    overlayClassName,
    animated = true,
    className,
    children,
    ...props
  } = own
  const modal = useDialogModal()
  // Called even when the button is hidden, because a hook may not be skipped between renders; the
  // argument carries the wish instead.
  const close = useCloseButtonSlot(!hideCloseButton)
  // `sheetVariants` brings `z-50` and the default padding, and the modal layer, width, padding and
  // the caller's classes follow in that order. The motion falls back to "right" like the position,
  // or an unknown side would stand at one edge and move from another. The row for the close button
  // is drawn while there is a slot that nobody has claimed, so a header that claims it does not
  // lead to two buttons.
  return (
    <SheetPortal>
      {/* A non-modal sheet would lie under its own scrim. */}
      {modal && !hideOverlay && <SheetOverlay className={overlayClassName} />}
      <DialogContentPrimitive
        className={cn(
          sheetVariants({ side }),
          modal && 'z-[10000]',
          animated && MOTION_SHEET[knownWord(SIDES, side) ?? 'right'],
          ownValue(WIDTHS, width),
          ownValue(PADDINGS, padding),
          className,
        )}
        {...props}
      >
        {close.slot && !close.claimed && <DialogCloseRow />}
        <HeaderCloseSlotProvider value={close.slot}>{children}</HeaderCloseSlotProvider>
      </DialogContentPrimitive>
    </SheetPortal>
  )
}

export function SheetHeader({ divided, className, ...props }: ComponentProps<'div'> & { divided?: boolean }) {
  const classes = cn('flex shrink-0 flex-col gap-2 text-center sm:text-start', divided && 'border-b pb-4', className)
  return <ClaimingHeader slot="sheet-header" liftClassName="-mt-2 lg:-mt-0.5" className={classes} {...props} />
}

export function SheetFooter({ className, ...props }: ComponentProps<'div'>) {
  // `mt-auto` pushes the footer to the end of the sheet's column when the content is short. On a
  // narrow window the order is reversed, so the last button stands on top; from `sm` up they form
  // a row at the end.
  const classes = cn('mt-auto flex shrink-0 flex-col-reverse gap-2 sm:flex-row sm:flex-wrap sm:justify-end', className)
  return <div data-slot="sheet-footer" className={classes} {...props} />
}

export function SheetTitle({
  layoutGap,
  className,
  ...props
}: ComponentProps<typeof Primitive.Title> & { layoutGap?: Word<'md'> }) {
  // The word "md" for `layoutGap` adds the title row's class; without it the title keeps its plain
  // text classes.
  return (
    <Primitive.Title
      className={cn(TITLE_CLASS, 'text-lg', layoutGap === 'md' && TITLE_ROW_CLASS, className)}
      {...props}
    />
  )
}

export function SheetDescription({ className, ...props }: ComponentProps<typeof Primitive.Description>) {
  return <Primitive.Description className={cn(DESCRIPTION_CLASS, className)} {...props} />
}
