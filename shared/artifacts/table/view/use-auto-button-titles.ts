import { useCallback } from 'react'

/** Marks the titles that were set here, which follow their button's words. */
const OWN = 'data-auto-title'

const wordsOf = (button: HTMLElement) =>
  (button.getAttribute('aria-label') ?? button.textContent ?? '').replaceAll(/\s+/g, ' ').trim()

function nameButtons(toolbar: HTMLElement): void {
  for (const button of toolbar.querySelectorAll('button')) {
    if (button.title && !button.hasAttribute(OWN)) continue
    const words = wordsOf(button)
    if (!words || button.title === words) continue
    button.title = words
    button.setAttribute(OWN, '')
  }
}

/** A ref for a toolbar. It gives all buttons in it a tip, also those that other code draws there. */
export const useAutoButtonTitles = () =>
  useCallback((toolbar: HTMLElement | null) => {
    if (!toolbar) return
    nameButtons(toolbar)
    const changes = new MutationObserver(() => nameButtons(toolbar))
    changes.observe(toolbar, { subtree: true, childList: true, characterData: true })
    return () => changes.disconnect()
  }, [])
