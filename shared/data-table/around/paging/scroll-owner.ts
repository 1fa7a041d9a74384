import { rowScroller } from '@quendal/data-table/table/row-window/body-view'
import { nearestScrollContainer } from '@quendal/design-system/nearest-scroll-container'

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

/** Whether a gesture on the target scrolls the owner, and no other box. */
export const scrolls = (target: EventTarget | null, owner: ScrollOwner): boolean =>
  target instanceof Element &&
  (target === owner.element || nearestScrollContainer(target) === (owner.document ? null : owner.element))

/** How much lies below what the owner shows, in pixels. */
export const roomBelow = ({ element }: ScrollOwner): number =>
  element.scrollHeight - element.clientHeight - element.scrollTop

/** Whether the element ends in what the owner shows, or that little below it. */
export function endsNear(element: Element, owner: ScrollOwner, belowPx: number): boolean {
  if (owner.element === element) return roomBelow(owner) <= belowPx
  const view = owner.document ? new DOMRect(0, 0, 0, window.innerHeight) : owner.element.getBoundingClientRect()
  const { bottom } = element.getBoundingClientRect()
  return bottom >= view.top && bottom <= view.bottom + belowPx
}
