// Loaded with the first print.
import { Button } from '@quendal/design-system/control-button'
import { Dialog, DialogContent, DialogTitle } from '@quendal/design-system/dialog'
import { countDeclined } from '@quendal/design-system/press'
import { PrinterGlyph } from '@quendal/icons/glyphs'
import { useDocumentFrame } from '@quendal/rich-content/html/sandbox/html-frame/use-document-frame'
import { useLayoutEffect, useMemo, useRef, useState } from 'react'
import { pageForView } from './page-for-view'
import type { PrintRequest } from './print-requests'
import { Sheet } from './sheet'

export interface PrintViewProps {
  open: boolean
  onClose(): void
  request: PrintRequest | undefined
}

/** Shows a print page over the whole window, as a print window would. */
export function PrintView({ open, onClose, request }: PrintViewProps) {
  return (
    <Dialog modal open={open} onOpenChange={(next) => next || onClose()}>
      <DialogContent
        size="screen"
        padding="none"
        mobileSheet={false}
        showCloseButton={false}
        aria-describedby={undefined}
        className="overflow-hidden border-0"
      >
        {request && <PrintedPage request={request} onClose={onClose} />}
      </DialogContent>
    </Dialog>
  )
}

function PrintedPage({ request, onClose }: { request: PrintRequest; onClose(): void }) {
  const page = useMemo(() => pageForView(request.html), [request])
  const frameRef = useRef<HTMLIFrameElement>(null)
  const { frameKey, sourceProps } = useDocumentFrame(frameRef, page.html)
  const [sheet, setSheet] = useState<Sheet>()

  // At once, since a small page is soon loaded.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another key is another frame.
  useLayoutEffect(() => {
    if (!frameRef.current) return
    const made = new Sheet(frameRef.current, request.html)
    setSheet(made)
    made.shown.then(request.onShown, () => {})
    return () => made.close()
  }, [frameKey, page, request])

  async function print(): Promise<void> {
    await sheet?.print(request.title)
    // The engine tells no page whether the person printed or cancelled, so the button must not say that it is done.
    countDeclined()
  }

  return (
    <>
      <div className="flex shrink-0 flex-wrap items-center justify-end gap-2 border-b px-4 py-2.5">
        <DialogTitle size="md" className="min-w-0 flex-1 basis-40 truncate">
          {page.title || request.title}
        </DialogTitle>
        <Button variant="primary" wrap icon={<PrinterGlyph />} onClick={print}>
          Print / Save as PDF
        </Button>
        <Button onClick={onClose}>Close</Button>
      </div>
      <section
        aria-label="Print preview"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it.
        tabIndex={0}
        className="focus-ring min-h-0 flex-1 overflow-auto bg-muted p-4"
      >
        {sourceProps && (
          <iframe
            key={frameKey}
            ref={frameRef}
            title="Page"
            tabIndex={-1}
            // No script runs in it. Our page measures and prints it, which takes these two.
            sandbox="allow-same-origin allow-modals"
            // Within it no listener of ours would hear a press or Escape.
            className="pointer-events-none mx-auto block max-w-none border-0 bg-white shadow-(--orvek-shadow-panel) [color-scheme:light]"
            style={{ width: 920, height: 720 }}
            {...sourceProps}
          />
        )}
      </section>
    </>
  )
}
