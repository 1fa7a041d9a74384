import { renew } from './renew-for-screen-readers'

export const HEADINGS = 'h1, h2, h3, h4, h5, h6, [role="heading"]'

/** A page often draws several at once. */
const COME_TOGETHER_MS = 250

const hasHeading = (node: Node) =>
  node instanceof Element && (node.matches(HEADINGS) || node.querySelector(HEADINGS) !== null)

/** An answer that arrives brings many, one after the other. */
const areStillComing = (page: Document) =>
  Array.from(page.querySelectorAll('[aria-busy="true"]')).some((part) => hasHeading(part))

let isRenewing = false

/** Whether all in the page will be others to the reader in a moment. */
export const isPageRenewedSoon = () => isRenewing

/**
 * A reader asks each document for its headings once, and never finds those that come later. So the page's body is a
 * document by itself, and another one whenever headings have come. Then the reader is nowhere until it is told.
 */
export function watchHeadings(page: Document, tellWhere: () => void): void {
  function renewBody(): void {
    isRenewing = false
    if (!page.body.hasAttribute('role')) page.body.setAttribute('role', 'document')
    // What is in frames would lose its place in the page, and readers pass over what has none.
    const isPossible = page.body.getAttribute('role') === 'document' && !page.querySelector('iframe')
    if (!isPossible || areStillComing(page)) return
    renew(page.body)
    tellWhere()
  }
  new MutationObserver((changes) => {
    const hasCome = changes.some(({ type, target, addedNodes }) =>
      type === 'attributes' ? hasHeading(target) : Array.from(addedNodes).some(hasHeading),
    )
    if (isRenewing || !hasCome) return
    isRenewing = true
    setTimeout(renewBody, COME_TOGETHER_MS)
  }).observe(page, { subtree: true, childList: true, attributeFilter: ['aria-busy'] })
}
