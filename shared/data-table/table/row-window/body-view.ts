import { nearestScrollContainer } from '@quendal/design-system/nearest-scroll-container'
import type { RowView } from './drawn-rows'

/** Where nothing can be measured, as in a page that isn't shown. */
const UNKNOWN_HEIGHT_PX = 600

const scrollsItself = (box: HTMLElement) => box.scrollHeight > box.clientHeight + 1

/** What moves when the rows are scrolled: their own box, one around the table, or the page. */
export const rowScroller = (box: HTMLElement): Element | null =>
  scrollsItself(box) ? box : (nearestScrollContainer(box) ?? document.scrollingElement)

/** Which part of the rows can be seen. */
export function bodyView(box: HTMLElement, body: HTMLElement): RowView {
  const [outer, inner] = [box.getBoundingClientRect(), body.getBoundingClientRect()]
  const isItself = scrollsItself(box)
  const top = Math.max(isItself ? outer.top : Number.NEGATIVE_INFINITY, 0)
  const bottom = Math.min(isItself ? outer.bottom : Number.POSITIVE_INFINITY, window.innerHeight)
  const height = bottom - top
  return { offset: Math.max(0, top - inner.top), height: height > 0 ? height : UNKNOWN_HEIGHT_PX }
}
