import { deferredDialog } from '@quendal/design-system/deferred-dialog'
import { useDialogHostQueue } from '@quendal/design-system/dialog-hosts/use-dialog-host-queue'
import { runReported } from '@quendal/design-system/press'
import { nap } from '@quendal/kit/nap'
import { useEffect } from 'react'
import { registerPrintHost } from '../page/print-host'
import { printRequests } from './print-requests'
import type { PrintViewProps } from './print-view'

const PrintView = /* @__PURE__ */ deferredDialog<PrintViewProps>(
  'PrintView',
  async () => (await import('./print-view')).PrintView,
  ({ open }) => open,
)

/** Ends when the page is shown, or has been closed before. Without the view's code it fails, and can be tried again. */
async function showPage(html: string, title: string, givenUp: AbortSignal): Promise<void> {
  await PrintView.preload()
  // Whoever prints says right after it has handed over the page that nobody waits for it any more.
  await nap(0)
  if (givenUp.aborted) return
  await new Promise<void>((shown, fail) => {
    printRequests.open({ html, title, onShown: shown }).then(shown, fail)
  })
}

function hostPage(html: string, { title }: { readonly title: string }) {
  const givenUp = new AbortController()
  const shown = runReported(() => showPage(html, title, givenUp.signal))
  return Object.assign(shown, { giveUp: () => givenUp.abort() })
}

const OPTIONS = { onAbandon: () => undefined }

/**
 * Brings printed pages to the person, since the application's windows open no others. Mount it once, near the page's root.
 * Pages wait for each other.
 */
export function PrintViewHost() {
  const { open, shown, settle } = useDialogHostQueue(printRequests, OPTIONS)
  useEffect(() => registerPrintHost(hostPage), [])
  return <PrintView open={open} request={shown} onClose={() => settle()} />
}
