/** Drawings and formulas have a style too. */
export type Styled = Element & ElementCSSInlineStyle

const displayOf = (element: Element) => getComputedStyle(element).display

/** Lays the element out in that way, and answers how to take that back. */
function layOut(element: Styled, as: string): () => void {
  const { style } = element
  const before = element.getAttribute('style')
  const [display, priority] = [style.getPropertyValue('display'), style.getPropertyPriority('display')]
  style.setProperty('display', as, 'important')
  return () => {
    style.setProperty('display', display, priority)
    if (before === null) element.removeAttribute('style')
  }
}

/**
 * Engines without this function make anew what is laid out in another way. Later ones keep it, and a button beside a text
 * would only lose its place in the page.
 */
export const RENEWS_BY_LAYOUT = !('caretPositionFromPoint' in document)

/** Whether readers meet nothing else in it. */
const isWhole = (element: Element) => element.matches('button, summary') || element.querySelector(':not(span)') === null

/** The engine makes an element anew as it gets a role or loses it, but others in it would lose their place in the page. */
function renewRole(element: Element): void {
  const role = element.getAttribute('role')
  element.setAttribute('role', role ? '' : 'none')
  if (role === null) element.removeAttribute('role')
  else element.setAttribute('role', role)
}

/**
 * To readers the element and all in it are others from then on. What has no box of its own is so only when it gets one.
 * Focus, caret, scroll positions and animations stay. Nobody sees it, as nothing is drawn meanwhile. Answers false where
 * that can't be: what is in frames would lose its place in the page, and readers pass over what has none.
 */
export function renew(element: Styled): boolean {
  if (isWhole(element)) {
    renewRole(element)
    return true
  }
  if (!RENEWS_BY_LAYOUT || element.querySelector('iframe')) return false
  const other = displayOf(element) === 'flex' ? 'block' : 'flex'
  const parts = Array.from(element.querySelectorAll<HTMLElement>('div, span'))
  const unboxed = parts.filter((part) => displayOf(part) === 'contents')
  const takeBack = [element, ...unboxed].map((part) => layOut(part, other))
  // The engine forgets a change that is taken back before it has looked.
  displayOf(element)
  for (const back of takeBack) back()
  displayOf(element)
  return true
}
