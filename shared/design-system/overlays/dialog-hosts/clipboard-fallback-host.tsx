import { ClipboardFallbackDialog } from '@quendal/design-system/app-dialogs'
import { clipboardFallbackOpener } from '@quendal/kit/clipboard-fallback'
import { useDialogHostQueue } from './use-dialog-host-queue'

const OPTIONS = { onAbandon: () => undefined }

export function ClipboardFallbackHost() {
  const { open, shown, settle } = useDialogHostQueue(clipboardFallbackOpener, OPTIONS)
  return (
    <ClipboardFallbackDialog
      open={open}
      onOpenChange={(next) => !next && settle()}
      url={shown?.text ?? ''}
      title={shown?.title}
      description={shown?.description}
    />
  )
}
