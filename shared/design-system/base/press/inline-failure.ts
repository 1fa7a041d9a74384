/** Marks a failure shown in the page, so that the press that caused it is not reported a second time. */
export const FAILURE_NOTICE_ATTR = 'data-failure-notice'

const INLINE_FAILURE = `[role=alert], [${FAILURE_NOTICE_ATTR}]`

const showsFailure = (node: Node) =>
  node instanceof Element && (node.matches(INLINE_FAILURE) || node.querySelector(INLINE_FAILURE) !== null)

/** Watches the page until the answered function is called, which says whether a failure appeared meanwhile. */
export function watchInlineFailure(): () => boolean {
  if (typeof MutationObserver === 'undefined') return () => false
  let appeared = false
  const examine = (records: MutationRecord[]) => {
    appeared ||= records.some(({ addedNodes }) => [...addedNodes].some(showsFailure))
  }
  const observer = new MutationObserver(examine)
  observer.observe(document.body, { childList: true, subtree: true })
  return () => {
    examine(observer.takeRecords())
    observer.disconnect()
    return appeared
  }
}
