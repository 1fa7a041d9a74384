/*
 * Puts a dialog's open state, modality and backdrop on top of Radix. `Dialog` settles the modality
 * from the look, the caller's `modal` and the screen, then passes it to `DialogRoot`, which takes
 * the open state from `useOverlayRoot` and shares both with the parts below through contexts.
 * `DialogPortal` is built on that same root context.
 */
import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { MOTION_OVERLAY } from '@quendal/design-system/layers/motion'
import { useOverlayRoot } from '@quendal/design-system/layers/overlay-root'
import { useChosenAtOpening } from '@quendal/design-system/layers/use-chosen-at-opening'
import { useIsMobile } from '@quendal/kit/media-query'
import { Dialog as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'
import { DialogModalProvider, DialogRootContext, ModalityDefaultedContext } from './contexts'
import { useLook } from './look'
import { SCRIM_CLASS, SCRIMS } from './sizes'
import { createWindowPortal } from './window-portal'

export type DialogProps = Primitive.DialogProps

/** The modality holds for one opening: Radix builds its content anew when it changes, and what was typed is gone. */
export function DialogRoot({
  modal,
  defaulted = false,
  ...props
}: DialogProps & { modal: boolean; defaulted?: boolean }) {
  const root = useOverlayRoot(props)
  // The two are chosen as one pair, so Radix and both contexts keep agreeing when the screen
  // changes width during an opening.
  const chosen = useChosenAtOpening(root.open, { modal, defaulted })
  return (
    <DialogRootContext value={root}>
      <DialogModalProvider value={chosen.modal}>
        <ModalityDefaultedContext value={chosen.defaulted}>
          <Primitive.Root {...props} open={root.open} onOpenChange={root.setOpen} modal={chosen.modal} />
        </ModalityDefaultedContext>
      </DialogModalProvider>
    </DialogRootContext>
  )
}

/** Unless told otherwise: modal on phones, a floating window on wider screens. */
export function Dialog({ modal, ...props }: DialogProps) {
  // The desktop look overrules even `modal={false}`. With another look and no `modal`, a phone
  // gives `modal` true and a wide screen false, and `defaulted` is true in both cases.
  const isDesktopLook = useLook() === 'desktop'
  const isMobile = useIsMobile()
  return (
    <DialogRoot
      {...props}
      modal={isDesktopLook || (modal ?? isMobile)}
      defaulted={!isDesktopLook && modal === undefined}
    />
  )
}

export const DialogTrigger = Primitive.Trigger
export const DialogClose = Primitive.Close

export const DialogPortal = createWindowPortal(DialogRootContext, Primitive.Portal)

export function DialogOverlay({
  scrim,
  className,
  ...props
}: ComponentProps<typeof Primitive.Overlay> & { scrim?: WordOf<typeof SCRIMS> }) {
  // A missing scrim falls back to `soft`, and `data-scrim` carries the word in use.
  const known = knownWord(SCRIMS, scrim) ?? 'soft'
  return (
    <Primitive.Overlay
      data-slot="dialog-overlay"
      data-scrim={known}
      className={cn(SCRIM_CLASS, SCRIMS[known], MOTION_OVERLAY, className)}
      {...props}
    />
  )
}
