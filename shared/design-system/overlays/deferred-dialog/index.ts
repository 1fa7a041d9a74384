export { type DeferredDialog, deferredDialog } from './deferred-dialog'
export { DeferredDialogPendingFace } from './pending-face'
