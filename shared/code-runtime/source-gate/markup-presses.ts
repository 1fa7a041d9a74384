/** The attribute of the elements that stored code fills with markup. */
export const MARKUP_BOX = 'data-orvek-markup'

const PRESSES = ['auxclick', 'click', 'contextmenu', 'dblclick', 'mousedown', 'mouseup', 'pointerdown', 'pointerup']

/**
 * Markup is often a row's text, which any colleague may write. A word of it that lies over the whole page would take every
 * press there, for the row or the button that it stands in.
 */
function keepWithinBox(event: Event): void {
  const box = event.target instanceof Element ? event.target.closest(`[${MARKUP_BOX}]`) : null
  // The click of a key has no place, and no count.
  if (!box || !(event instanceof MouseEvent) || (event.type === 'click' && event.detail === 0)) return
  const { left, right, top, bottom } = box.getBoundingClientRect()
  const { clientX: x, clientY: y } = event
  if (x >= left && x <= right && y >= top && y <= bottom) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

export function keepPressesWithinMarkup(): void {
  if (typeof window === 'undefined') return
  for (const press of PRESSES) window.addEventListener(press, keepWithinBox, true)
}
