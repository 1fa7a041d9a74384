const POPUP_TRIGGER = "[aria-haspopup]:not([aria-haspopup='false'])"

/** Whether each trigger's popup was open as the press on it began. */
const expandedBefore = new WeakMap<Element, string | null>()

function record({ target }: Event): void {
  const trigger = target instanceof Element ? target.closest(POPUP_TRIGGER) : null
  if (trigger) expandedBefore.set(trigger, trigger.getAttribute('aria-expanded'))
}

/** Records until the answered function is called. A menu opens as the pointer goes down, long before the click. */
export function recordPopupTriggers(): () => void {
  if (typeof document === 'undefined') return () => {}
  const recording = new AbortController()
  const options = { capture: true, passive: true, signal: recording.signal }
  document.addEventListener('pointerdown', record, options)
  document.addEventListener('keydown', record, options)
  return () => recording.abort()
}

/** Whether the press opened or closed the element's popup. It can be asked once for each press. */
export function toggledItsPopup(element: Element): boolean {
  if (!element.matches(POPUP_TRIGGER) || !expandedBefore.has(element)) return false
  const before = expandedBefore.get(element)
  expandedBefore.delete(element)
  return before !== element.getAttribute('aria-expanded')
}
