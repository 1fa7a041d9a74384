import type { PageElement } from '../../pages/page-window'
import { globalSlot } from '../../values/global-slot'

const before = () => globalSlot<{ element?: PageElement }>('quendal.kit.keyboard-before-notices', () => ({}))

/** From now on, notes what had the keyboard before a key brought it to a notice. A press takes it from nobody. */
export function followKeyboardInto(container: PageElement): void {
  container.addEventListener('mousedown', (event) => {
    if ((event.target as { readonly tagName?: string } | null)?.tagName === 'BUTTON') event.preventDefault()
  })
  container.addEventListener('focusin', (event) => {
    const { relatedTarget } = event as Event & { readonly relatedTarget: PageElement | null }
    if (relatedTarget && !container.contains(relatedTarget)) before().element = relatedTarget
  })
}

/** Takes a notice away. If it had the keyboard, that goes back: left alone, it would fall to the page's top. */
export function removeNoticeBox(box: PageElement): void {
  const hadKeyboard = box.contains(box.ownerDocument.activeElement)
  box.remove()
  if (hadKeyboard && before().element?.isConnected) before().element?.focus({ preventScroll: true })
}
