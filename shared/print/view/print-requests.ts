import { createKitOpener } from '@quendal/kit/opener'

export interface PrintRequest {
  readonly html: string
  /** Names the printed document, and the file. */
  readonly title: string
  onShown(): void
}

/** Pages on their way to the view. Each ends when the person closes it. */
export const printRequests = /* @__PURE__ */ createKitOpener<PrintRequest, void>('quendal.print.requests', {
  hostHint: '<PrintViewHost /> from @quendal/print/view',
})
