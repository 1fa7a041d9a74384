import { getTopLayerHost } from '@quendal/design-system/layers/top-layer-host'
import { createPortal } from 'react-dom'

/** Stops presses while a dialog's code arrives. It has no colour, so a quick load shows nothing but the cursor. */
export function DeferredDialogPendingFace() {
  // At the page's end: inside a transformed ancestor a fixed element would cover only that.
  return createPortal(
    <div
      data-slot="deferred-dialog-pending"
      role="status"
      aria-busy="true"
      aria-label="Opening"
      className="pointer-events-auto fixed inset-0 z-[10000] cursor-wait"
      onClickCapture={(event) => event.stopPropagation()}
    />,
    getTopLayerHost() ?? document.body,
  )
}
