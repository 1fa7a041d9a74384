import { rowScroller } from '@quendal/data-table/table/row-window/body-view'

export interface ScrollOwner {
  readonly element: Element
  /** It is the page itself that scrolls. */
  readonly document: boolean
}

/** What moves when somebody scrolls in the element: itself, a box around it, or the page. */
export function scrollOwner(element: HTMLElement): ScrollOwner {
  const page = document.scrollingElement ?? document.documentElement
  const scroller = rowScroller(element) ?? page
  return { element: scroller, document: scroller === page }
}

/** How much lies below what the owner shows, in pixels. */
export const roomBelow = ({ element }: ScrollOwner): number =>
  element.scrollHeight - element.clientHeight - element.scrollTop

/** How far the element's end lies below what the owner shows; negative once it is in view. */
export function endBelowView(element: Element, owner: ScrollOwner): number {
  if (owner.element === element) return roomBelow(owner)
  const bottom = owner.document ? window.innerHeight : owner.element.getBoundingClientRect().bottom
  return element.getBoundingClientRect().bottom - bottom
}
