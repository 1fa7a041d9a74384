import { withoutUnseenText } from '@quendal/kit/unseen-text'

/** What somebody marks and copies has no words that they can't see, as with the page's own copy buttons. */
export function copyOnlySeenText(): () => void {
  const hearCopy = (event: ClipboardEvent) => {
    const marked = document.getSelection()?.toString() ?? ''
    const seen = withoutUnseenText(marked)
    if (event.defaultPrevented || seen === marked) return
    event.preventDefault()
    event.clipboardData?.setData('text/plain', seen)
  }
  document.addEventListener('copy', hearCopy)
  return () => document.removeEventListener('copy', hearCopy)
}
