/** What cards listen for. */
const FORWARDED = ['pointerdown', 'pointerup', 'mousedown', 'mouseup', 'click', 'dblclick', 'contextmenu'] as const
const NO_DRAG = 'nodrag'

/** The innermost element there, also of what is invisible, which the page itself doesn't find. */
function elementAt(root: Element, x: number, y: number): Element {
  const inner = [...root.children].findLast((child) => {
    const { left, right, top, bottom } = child.getBoundingClientRect()
    return x >= left && x < right && y >= top && y < bottom
  })
  return inner ? elementAt(inner, x, y) : root
}

/**
 * Hands presses on a chip to the hidden card below it, whose controls keep working so. The canvas sees only the press
 * that the card got: both would select and deselect. The answer ends it.
 */
export function forwardPresses(chip: HTMLElement, card: HTMLElement): () => void {
  const handedOn = new WeakSet<Event>()
  let pressed: Element | undefined
  const guardDrag = () => {
    chip.classList.toggle(NO_DRAG, pressed !== undefined && card.contains(pressed.closest(`.${NO_DRAG}`)))
  }
  const forward = (event: Event) => {
    if (handedOn.has(event) || card.contains(event.target as Node)) return
    event.stopPropagation()
    const { left, top, width, height } = chip.getBoundingClientRect()
    const target = elementAt(card, left + width / 2, top + height / 2)
    const Kind = event.constructor as new (type: string, facts: EventInit) => Event
    const copy = new Kind(event.type, event)
    handedOn.add(copy)
    const isCancelled = !target.dispatchEvent(copy)
    if (event.type === 'contextmenu') {
      if (isCancelled) event.preventDefault()
      return
    }
    pressed = target
    guardDrag()
  }
  for (const type of FORWARDED) chip.addEventListener(type, forward)
  const classes = new MutationObserver(guardDrag)
  classes.observe(card, { subtree: true, attributeFilter: ['class'] })
  return () => {
    for (const type of FORWARDED) chip.removeEventListener(type, forward)
    classes.disconnect()
  }
}
