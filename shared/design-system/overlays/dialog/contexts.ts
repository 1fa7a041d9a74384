import { overlayRootContext } from '@quendal/design-system/layers/overlay-root'
import type { PortalContainer } from '@quendal/design-system/layers/portal-container'
import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'

/** Of dialogs, sheets and drawers alike: they are one family to Radix too. */
export const DialogRootContext = overlayRootContext('dialog')

/** Tells the content parts of a dialog-like root, through `value`, whether it is modal. */
export const DialogModalProvider = sharedContext('quendal.design-system.dialog-modal', true)

export const useDialogModal = (): boolean => use(DialogModalProvider)

/** Whether nobody chose the modality. Such a window steps back for other layers. */
export const ModalityDefaultedContext = sharedContext('quendal.design-system.dialog-modality-defaulted', false)

/** Where the dialog around was drawn: one opened inside it goes beside it, not into its card. */
export const NestedTargetContext = sharedContext<{ target: PortalContainer } | null>(
  'quendal.design-system.dialog-nested-target',
  null,
)

export const DialogContainerContext = sharedContext<HTMLElement | null>(
  'quendal.design-system.dialog-container-context',
  null,
)

/** The card of the open dialog around the caller. */
export const useDialogContainer = (): HTMLElement | null => use(DialogContainerContext)
