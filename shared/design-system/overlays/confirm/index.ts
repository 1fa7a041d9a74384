export { ConfirmDelete, ConfirmDialog, type ConfirmDialogProps } from './confirm-dialog'
export { type ConfirmRequest, confirmOpener, openConfirmDialog } from './confirm-opener'
