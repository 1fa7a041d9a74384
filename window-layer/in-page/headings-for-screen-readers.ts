import { renew } from './renew-for-screen-readers'

export const HEADINGS = 'h1, h2, h3, h4, h5, h6, [role="heading"]'

/** A page often draws several at once. */
const COME_TOGETHER_MS = 250

const headingIn = (node: Node): Element | null => {
  if (!(node instanceof Element)) return null
  return node.matches(HEADINGS) ? node : node.querySelector(HEADINGS)
}

/** An answer that arrives brings many, one after the other. */
const areStillComing = (page: Document) => Array.from(page.querySelectorAll('[aria-busy="true"]')).some(headingIn)

const DIALOGS = 'dialog[open], [aria-modal="true"]'

/** The first of those that have come since the reader was told. */
let newHeading: Element | null = null

/** Whether all in the page will be others to the reader in a moment. */
export const isPageRenewedSoon = () => newHeading !== null

/**
 * A reader asks each document for its headings once, and never finds those that come later. So the page's body is a
 * document by itself, and another one whenever headings have come. Then the reader is nowhere until it is told.
 */
export function watchHeadings(page: Document, tellNews: (heading: Element) => void): void {
  let isWaiting = false
  function renewBody(heading: Element): void {
    newHeading = null
    if (!page.body.hasAttribute('role')) page.body.setAttribute('role', 'document')
    if (isWaiting || page.body.getAttribute('role') !== 'document') return
    // Behind a dialog everything would lose its place in the page.
    if (areStillComing(page) || page.querySelector(DIALOGS)) {
      isWaiting = true
      setTimeout(() => {
        isWaiting = false
        renewBody(heading)
      }, COME_TOGETHER_MS)
      return
    }
    if (renew(page.body)) tellNews(heading)
  }
  new MutationObserver((changes) => {
    if (newHeading) return
    for (const { addedNodes } of changes) for (const node of addedNodes) newHeading ??= headingIn(node)
    if (newHeading) setTimeout(renewBody, COME_TOGETHER_MS, newHeading)
  }).observe(page, { subtree: true, childList: true })
}
