// React fills the parts of a streamed page in after the page around them. Until then the document isn't what it will be.

const PENDING_PART = '$?'
const QUEUED_PART = '$~'

function isStreamedPartMissing(): boolean {
  for (const template of document.querySelectorAll('template[id^="B:"]')) {
    const mark = template.previousSibling
    if (mark?.nodeType !== Node.COMMENT_NODE) continue
    const text = mark.nodeValue
    if (text === QUEUED_PART || (text === PENDING_PART && document.readyState !== 'complete')) return true
  }
  return false
}

/** Whether the document is still loading, or parts of it are still to come. */
export const isDocumentStreaming = (): boolean =>
  typeof document === 'undefined' || document.readyState === 'loading' || isStreamedPartMissing()

const waiting = new Set<() => void>()
let stopWatch: (() => void) | undefined

function check(): void {
  if (isDocumentStreaming()) return
  stopWatch?.()
  stopWatch = undefined
  const settled = [...waiting]
  waiting.clear()
  for (const callback of settled) callback()
}

function startWatch(): void {
  const changes = new MutationObserver(check)
  changes.observe(document, { childList: true, subtree: true, characterData: true })
  document.addEventListener('DOMContentLoaded', check)
  window.addEventListener('load', check)
  stopWatch = () => {
    changes.disconnect()
    document.removeEventListener('DOMContentLoaded', check)
    window.removeEventListener('load', check)
  }
}

/** Calls back once the document has settled, at once if it has. The answered function withdraws the callback. */
export function whenDocumentSettled(callback: () => void): () => void {
  // The same function may wait twice.
  const waiter = () => callback()
  waiting.add(waiter)
  if (!stopWatch) startWatch()
  check()
  return () => void waiting.delete(waiter)
}
