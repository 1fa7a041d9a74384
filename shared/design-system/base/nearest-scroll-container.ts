const SLACK_PX = 1

const mayScroll = new WeakMap<Element, boolean>()
const hasScrolled = new WeakSet<Element>()

function allowsScrolling(element: Element): boolean {
  const known = mayScroll.get(element)
  if (known !== undefined) return known
  const allows = /^(auto|scroll)$/.test(getComputedStyle(element).overflowY)
  mayScroll.set(element, allows)
  return allows
}

/** The nearest ancestor that scrolls vertically, other than the page itself. */
export function nearestScrollContainer(element: Element | null | undefined): Element | null {
  if (typeof document === 'undefined') return null
  const page = [document.scrollingElement, document.body, document.documentElement]
  for (let at = element?.parentElement ?? null; at && !page.includes(at as HTMLElement); at = at.parentElement) {
    if (!allowsScrolling(at)) continue
    if (at.scrollHeight > at.clientHeight + SLACK_PX) hasScrolled.add(at)
    if (hasScrolled.has(at)) return at
  }
  return null
}
