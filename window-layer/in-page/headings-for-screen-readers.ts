import { renew } from './renew-for-screen-readers'

export const HEADINGS = 'h1, h2, h3, h4, h5, h6, [role="heading"]'

/** An answer that arrives brings many, one after the other. */
const COME_TOGETHER_MS = 250

const hasHeading = (node: Node) =>
  node instanceof Element && (node.matches(HEADINGS) || node.querySelector(HEADINGS) !== null)

/**
 * A reader asks each document for its headings once, and never finds those that come later. So the page's body is a
 * document by itself, and another one whenever headings have come or gone.
 */
export function watchHeadings(page: Document): void {
  let isRenewing = false
  function renewBody(): void {
    isRenewing = false
    if (!page.body.hasAttribute('role')) page.body.setAttribute('role', 'document')
    if (page.body.getAttribute('role') === 'document') renew(page.body)
  }
  new MutationObserver((changes) => {
    const moved = changes.flatMap(({ addedNodes, removedNodes }) => [...addedNodes, ...removedNodes])
    if (isRenewing || !moved.some(hasHeading)) return
    isRenewing = true
    setTimeout(renewBody, COME_TOGETHER_MS)
  }).observe(page, { subtree: true, childList: true })
}
