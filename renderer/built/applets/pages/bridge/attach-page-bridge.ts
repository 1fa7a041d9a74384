import { fieldOf } from '@quendal/kit/unknown-value'
import { listenToFrame } from '@quendal/rich-content/html/sandbox/html-frame/frame-listeners'
import { isInUse, lastPressIn } from '@quendal/rich-content/html/sandbox/html-frame/frame-use'
import { watchFramePresses } from '../frame-presses'
import { PREFIX } from './messages'
import { type PagePortOptions, servePagePort } from './page-port'

export interface PageBridgeOptions extends Omit<PagePortOptions, 'isInUse' | 'takePress' | 'lastPress'> {
  readonly nonce: string
  /** After how long a page that has not spoken is reported; 0 for never. */
  readonly bridgeSilentMs?: number
}

const SILENT_MS = 10_000
/** A page that was just about to speak gets this much more. */
const GRACE_MS = 1500

const NEVER_STARTED =
  'orvek.js never started on this page, so window.orvek is undefined and nothing the page throws can be reported. The injected bridge failed to run (a syntax error in it, or a script that replaced the document before it ran).'

const documentOf = (hello: unknown): string | undefined => {
  const name = fieldOf(hello, 'doc')
  return typeof name === 'string' && name.length >= 1 && name.length <= 64 ? name : undefined
}

/** Connects the page in this frame. Each document in it gets a port of its own; the answered function ends all. */
export function attachPageBridge(frame: HTMLIFrameElement, options: PageBridgeOptions): () => void {
  const { nonce, data, onPageError, bridgeSilentMs = SILENT_MS } = options
  const presses = watchFramePresses(frame)
  let hasSpoken = false
  let served: { readonly document: string | undefined; readonly close: () => void } | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  function tellSilence(): void {
    onPageError?.({ kind: 'error', message: NEVER_STARTED, where: 'orvek.js', count: 1 })
    const report = { code: 'page_bridge_silent', message: NEVER_STARTED, retryable: false, where: 'page:bridge' }
    data?.channel.reportError(report)
  }
  function watch(): void {
    clearTimeout(timer)
    if (bridgeSilentMs > 0) timer = setTimeout(tellSilence, bridgeSilentMs + Math.min(GRACE_MS, bridgeSilentMs))
  }
  function endServed(): void {
    served?.close()
    served = undefined
  }

  const stopListening = listenToFrame(frame, (message) => {
    if (fieldOf(message, 'type') !== `${PREFIX}hello` || fieldOf(message, 'nonce') !== nonce) return
    hasSpoken = true
    clearTimeout(timer)
    const document = documentOf(message)
    if (served && document !== undefined && served.document === document) return
    endServed()
    const { port1, port2 } = new MessageChannel()
    const { takePress } = presses
    const use = { isInUse: () => isInUse(frame), takePress, lastPress: () => lastPressIn(frame) }
    served = { document, close: servePagePort(port1, { ...options, ...use }) }
    frame.contentWindow?.postMessage({ type: `${PREFIX}port`, nonce }, '*', [port2])
  })
  const onLoad = () => {
    if (!hasSpoken) {
      // Another document is there, and the one before cannot ask for anything any more.
      endServed()
      watch()
    }
    hasSpoken = false
  }
  frame.addEventListener('load', onLoad)
  watch()

  return () => {
    stopListening()
    frame.removeEventListener('load', onLoad)
    clearTimeout(timer)
    endServed()
    presses.close()
  }
}
