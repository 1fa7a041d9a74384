import { deferredDialog } from '@quendal/design-system/deferred-dialog'
import { useDialogHostQueue } from '@quendal/design-system/dialog-hosts/use-dialog-host-queue'
import type { ContentPage } from '../page'
import { saveToTableOpener } from './opener'

const SaveToTableDialog = /* @__PURE__ */ deferredDialog(
  'SaveToTableDialog',
  async () => (await import('./dialog')).SaveToTableDialog,
  ({ open }) => open,
)

/** Shows the dialog that blocks of rich content open by "Save to table". Drawn once, near the page's root. */
export function SaveToTableHost({ page }: { page: Pick<ContentPage, 'client' | 'userId' | 'organizationId'> }) {
  const { open, shown, settle } = useDialogHostQueue(saveToTableOpener, { onAbandon: () => undefined })
  return <SaveToTableDialog page={page} open={open} source={shown} onClose={() => settle(undefined)} />
}
