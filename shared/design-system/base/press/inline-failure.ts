import { isInsideNotices } from '@quendal/design-system/layers/outside-presses'

/** Marks a failure shown in the page, so that the press that caused it is not reported a second time. */
export const FAILURE_NOTICE_ATTR = 'data-failure-notice'

const INLINE_FAILURE = `[role=alert], [${FAILURE_NOTICE_ATTR}]`

/** Where a failure was shown: in the form of the button that was pressed, or anywhere else. */
export type InlineFailure = 'in form' | 'elsewhere'

/** Notices are counted where they are made: one in the page may tell of another press. */
function failureIn(node: Node): Element | null {
  if (!(node instanceof Element) || isInsideNotices(node)) return null
  return node.matches(INLINE_FAILURE) ? node : node.querySelector(INLINE_FAILURE)
}

/** Watches the page until the answered function is called, which says whether a failure appeared meanwhile. */
export function watchInlineFailure(button: Element): () => InlineFailure | undefined {
  if (typeof MutationObserver === 'undefined') return () => undefined
  const form = button instanceof HTMLButtonElement ? button.form : button.closest('form')
  let appeared: InlineFailure | undefined
  const examine = (records: MutationRecord[]) => {
    for (const node of records.flatMap(({ addedNodes }) => [...addedNodes])) {
      const failure = failureIn(node)
      if (failure && appeared !== 'in form') appeared = form?.contains(failure) ? 'in form' : 'elsewhere'
    }
  }
  const observer = new MutationObserver(examine)
  observer.observe(document.body, { childList: true, subtree: true })
  return () => {
    examine(observer.takeRecords())
    observer.disconnect()
    return appeared
  }
}
