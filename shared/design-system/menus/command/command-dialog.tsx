/*
 * Shows a command menu in a dialog: centred on a wide screen, a sheet on a phone. `CommandDialog`
 * supplies the name and the larger sizes, and `CommandDialogContent` supplies the panel and passes
 * its close slot down by context. A search row among the children can claim that slot and draw the
 * close button itself.
 */
import { cn } from '@quendal/design-system/cn'
import {
  Dialog,
  DialogCloseRow,
  DialogContent,
  type DialogContentProps,
  type DialogProps,
  DialogTitle,
  HeaderCloseSlotProvider,
  RowCloseSlotProvider,
  useCloseButtonSlot,
} from '@quendal/design-system/dialog'
import { CENTERED_DIALOG } from '@quendal/design-system/layers'
import { useIsMobile } from '@quendal/kit/media-query'
import { Command } from './command'

/** A dialog's panel without padding, whose close button goes to the row that claims it: the search row. */
export function CommandDialogContent({ className, children, ...props }: DialogContentProps) {
  // Until a row claims the slot, a close row of its own is drawn above the children, so a palette
  // without a search row can still be closed.
  const { slot, claimed } = useCloseButtonSlot(true)
  const isSheet = useIsMobile()
  return (
    <DialogContent
      padding="none"
      showCloseButton={false}
      dismissOnOutsideClick
      className={cn(!isSheet && [CENTERED_DIALOG, 'inset-auto top-1/2 left-1/2 m-0 overflow-hidden'], className)}
      {...props}
    >
      {!claimed && <DialogCloseRow className="p-1" />}
      <HeaderCloseSlotProvider value={null}>
        <RowCloseSlotProvider value={slot}>{children}</RowCloseSlotProvider>
      </HeaderCloseSlotProvider>
    </DialogContent>
  )
}
CommandDialogContent.displayName = 'CommandDialogContent'

/**
 * These reach the parts by attribute, so the children need no size props. `cmdk-input-wrapper` is
 * set by `CommandInput`; renaming it there would lose the icon size here.
 */
const PALETTE_SIZES =
  'h-auto min-h-0 bg-transparent **:[[cmdk-group]]:px-2 **:[[cmdk-input]]:h-12 **:[[cmdk-item]]:gap-3 **:[[cmdk-item]]:py-3 [&_[cmdk-input-wrapper]>svg]:size-5 [&_[cmdk-item]_svg]:size-5'

export interface CommandDialogProps extends DialogProps, Pick<DialogContentProps, 'container' | 'aria-label'> {}

/** The command menu as a palette; on a phone, as a bottom sheet. */
export function CommandDialog({ modal = true, container, 'aria-label': name, children, ...props }: CommandDialogProps) {
  // `||` makes an empty name fall back too. The title names both the dialog and the command list.
  const title = name || 'Commands'
  return (
    <Dialog modal={modal} {...props}>
      <CommandDialogContent container={container}>
        <DialogTitle className="sr-only">{title}</DialogTitle>
        <Command label={title} className={PALETTE_SIZES}>
          {children}
        </Command>
      </CommandDialogContent>
    </Dialog>
  )
}
