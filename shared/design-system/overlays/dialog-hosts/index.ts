// Mounted once near a page's root, these show what code without a dialog of its own asks through the kit's openers.
export { ClipboardFallbackHost } from './clipboard-fallback-host'
export { ConfirmDialogHost } from './confirm-dialog-host'
export { type DialogHostOpener, useDialogHostQueue } from './use-dialog-host-queue'
