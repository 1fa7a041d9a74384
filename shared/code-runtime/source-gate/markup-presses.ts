/** The attribute of the elements that stored code fills with markup. */
export const MARKUP_BOX = 'data-orvek-markup'

const BOX = `[${MARKUP_BOX}]`

const PRESSES = ['auxclick', 'click', 'contextmenu', 'dblclick', 'mousedown', 'mouseup', 'pointerdown', 'pointerup']

/** Some elements have no place of their own. */
function placeOf(box: Element): DOMRect {
  const hasNone = getComputedStyle(box).display === 'contents'
  return hasNone && box.parentElement ? placeOf(box.parentElement) : box.getBoundingClientRect()
}

const ACTS = 'a[href]:not([href="#"]), button, input, label, summary, [draggable=true]'

/** Whether the press does something by itself that is for more than the box. */
function leadsOut(pressed: Element, box: Element): boolean {
  const acting = pressed.closest(ACTS)
  if (box.closest(ACTS) || acting?.localName === 'a') return true
  const isSent = acting instanceof HTMLButtonElement || acting instanceof HTMLInputElement
  return isSent && acting.form !== null && !box.contains(acting.form)
}

/**
 * Markup is often a row's text, which any colleague may write. A word of it that lies over the whole page would take every
 * press there, for the row or the button that it stands in. So nothing around the markup hears of such a press. What the code has
 * put into it does, as in a dialog, or in the days that a date field shows below itself.
 */
function keepWithinBox(event: Event): void {
  const pressed = event.target instanceof Element ? event.target : null
  // The click of a key has no place, and no count.
  if (!pressed || !(event instanceof MouseEvent) || (event.type === 'click' && event.detail === 0)) return
  const { clientX: x, clientY: y } = event
  // A word of a row can call itself such a box.
  for (let box = pressed.closest(BOX); box; box = box.parentElement?.closest(BOX) ?? null) {
    const { left, right, top, bottom } = placeOf(box)
    if (x >= left && x <= right && y >= top && y <= bottom) continue
    if (leadsOut(pressed, box)) event.preventDefault()
    const stop = (late: Event) => late === event && late.stopPropagation()
    box.addEventListener(event.type, stop, { once: true })
    return
  }
}

export function keepPressesWithinMarkup(): void {
  if (typeof window === 'undefined') return
  for (const press of PRESSES) window.addEventListener(press, keepWithinBox, true)
}
