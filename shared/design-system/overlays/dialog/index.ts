export {
  type CloseButtonSlot,
  DialogCloseButton,
  DialogCloseRow,
  HeaderCloseSlotProvider,
  RowCloseSlotProvider,
  useCloseButtonSlot,
  useRowClaimsClose,
} from './close-slot'
export { DialogContent, type DialogContentProps } from './content'
export { DialogContentPrimitive } from './content-primitive'
export { DialogModalProvider, useDialogContainer, useDialogModal } from './contexts'
export { DialogFooter } from './footer'
export { DialogHeader } from './header'
export { LOOK_ATTRIBUTE, LookScope, useLook } from './look'
export { Dialog, DialogClose, DialogOverlay, DialogPortal, type DialogProps, DialogTrigger } from './root'
export { DialogDescription, DialogTitle } from './texts'
export { treeContainsComponent } from './tree-contains-component'
