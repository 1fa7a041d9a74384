import { focusInPlace } from '@quendal/design-system/focus/focus-moves'

/** A field of a form whose box is still on its way. Others may be there before it, though it stands above them. */
const LOADING_FIELD = '[data-applet-input]:not(:has(input, textarea, button))'

/**
 * Gives the keyboard to the first such element inside, which may still be loading. `mayTake` tells whether the person is
 * free for it. Whoever presses anything meanwhile is left alone, as after a call of the answered function.
 */
export function focusOnceThere(root: Element, selector: string, mayTake: () => boolean): () => void {
  const left = new AbortController()
  const { signal } = left
  const leave = () => left.abort()
  const arriving = new MutationObserver(take)
  signal.addEventListener('abort', () => arriving.disconnect())
  arriving.observe(root, { childList: true, subtree: true })
  for (const event of ['keydown', 'pointerdown']) document.addEventListener(event, leave, { signal, capture: true })
  take()
  return leave

  function take(): void {
    const first = root.querySelector<HTMLElement>(`${LOADING_FIELD}, ${selector}`)
    const element = first?.matches(LOADING_FIELD) ? null : first
    if (element || !mayTake()) leave()
    if (!element || !mayTake()) return
    if (element.tabIndex < 0) {
      // A heading takes the keyboard only when it is asked to. There is nothing to press, so it needs no ring.
      element.tabIndex = -1
      element.style.outline = 'none'
    }
    focusInPlace(element)
  }
}
