/**
 * A reference for what `cmdk` scrolls into view, which is the highlighted row and its group's heading. It would scroll
 * all that the menu stands in. While the keyboard is elsewhere only the list may move: else a page would jump to a menu
 * below its fold as soon as that is drawn.
 */
export function scrollsInListAlone(element: Element | null): void {
  if (!element) return
  element.scrollIntoView = (options) => {
    const list = element.closest('[cmdk-list]')
    if (!list || element.closest('[cmdk-root]')?.contains(document.activeElement)) {
      return Element.prototype.scrollIntoView.call(element, options)
    }
    const [box, view] = [element.getBoundingClientRect(), list.getBoundingClientRect()]
    list.scrollTop += Math.min(0, box.top - view.top) || Math.max(0, box.bottom - view.bottom)
  }
}
