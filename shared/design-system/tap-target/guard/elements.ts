// What the guard's rules ask of elements.

export const TAP_BOX = '.orvek-tap-target'
export const TAP_GROUP = '.orvek-tap-group'
export const TAP_ELEMENT = `${TAP_BOX}, ${TAP_GROUP}`
export const TOLERANCE_PX = 0.5

const CONTROL = "button, a[href], input, select, textarea, [role='button']"

export const pixels = (length: string): number => Number.parseFloat(length) || 0

export const pillOf = (box: Element) => box.querySelector(':scope > .orvek-tap-pill')

export const describe = ({ localName, classList }: Element) =>
  `<${[localName, ...[...classList].slice(0, 4)].join('.')}>`

export function isInFlow(element: Element): boolean {
  const { position, display } = getComputedStyle(element)
  return display !== 'none' && position !== 'absolute' && position !== 'fixed'
}

export function isVisible(element: Element): boolean {
  const { width, height } = element.getBoundingClientRect()
  return element.getAttribute('aria-hidden') !== 'true' && isInFlow(element) && width > 1 && height > 1
}

export const hasOwnText = (element: Element): boolean =>
  [...element.childNodes].some((node) => node instanceof Text && node.data.trim() !== '')

export const hasBackground = ({ backgroundColor }: CSSStyleDeclaration): boolean =>
  !/^(?:transparent|rgba\(.*, 0\)|.*\/ 0\))$/.test(backgroundColor)

/** The tap element that this is, or that it merely wraps: one, with no other control and no text beside it. */
export function soleTapElement(element: Element): Element | undefined {
  if (element.matches(TAP_ELEMENT)) return element
  const [tap, second] = [...element.querySelectorAll(TAP_ELEMENT)].filter(
    (inner) => !inner.parentElement?.closest(TAP_GROUP),
  )
  if (!tap || second || element.textContent.trim() !== tap.textContent.trim()) return undefined
  return [...element.querySelectorAll(CONTROL)].every((control) => tap.contains(control)) ? tap : undefined
}

/** Side margins and paddings. The computed style gives an automatic margin in pixels; only the typed one tells. */
export function wrapperSpace(element: Element): number {
  const style = getComputedStyle(element)
  const margin = (name: string) =>
    String(element.computedStyleMap?.().get(name)) === 'auto' ? 0 : pixels(style.getPropertyValue(name))
  return margin('margin-left') + margin('margin-right') + pixels(style.paddingLeft) + pixels(style.paddingRight)
}
