import type { FramePageHost } from '@quendal/rich-content/html/sandbox/html-frame/html-document-frame'
import { attachPageBridge, type PageBridgeOptions } from './attach-page-bridge'
import { injectPageBridge } from './inject-page-bridge'

/** The framed page of an applet, as its frame asks for it. */
export class HtmlAppletPage implements FramePageHost {
  /** Only the page's own document gets to know it, so no frame inside the page can pass for it. */
  readonly #nonce = crypto.randomUUID()
  readonly #scriptNonce = crypto.randomUUID()

  constructor(private readonly options: Omit<PageBridgeOptions, 'nonce' | 'renderBlocks'>) {}

  readonly prepare = (html: string): string => injectPageBridge(html, this.#nonce, this.#scriptNonce)

  readonly connect: FramePageHost['connect'] = (frame, { renderBlocks }) =>
    attachPageBridge(frame, { ...this.options, nonce: this.#nonce, renderBlocks })
}
