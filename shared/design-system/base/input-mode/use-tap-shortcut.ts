import { globalSlot } from '@quendal/kit/global-slot'
import { isImeKey } from '@quendal/kit/keys'
import { useEffect } from 'react'
import { isDrawn } from '../focus/focus-moves'
import { matchesTapShortcut } from './shortcut-text'

/** Every button with the shortcut answers, so a key that one of them cancelled is not used up for the others. */
const keysOfShortcuts = globalSlot('quendal.tap-target.shortcut-keys', () => new WeakSet<Event>())

/** While enabled, the shortcut clicks the element that `target` answers, unless that lies in a hidden part of the page. */
export function useTapShortcut(
  shortcut: string | undefined,
  target: () => HTMLElement | null | undefined,
  enabled = true,
): void {
  useEffect(() => {
    if (!shortcut || !enabled) return
    const press = (event: KeyboardEvent) => {
      const used = event.defaultPrevented && !keysOfShortcuts.has(event)
      if (used || event.repeat || isImeKey(event) || !matchesTapShortcut(event, shortcut)) return
      const element = target()
      if (!element || !isDrawn(element) || isBehindModalLayer(element)) return
      keysOfShortcuts.add(event)
      event.preventDefault()
      element.click()
    }
    window.addEventListener('keydown', press)
    return () => window.removeEventListener('keydown', press)
  }, [shortcut, target, enabled])
}

function isBehindModalLayer(element: HTMLElement): boolean {
  // Modal menus and lists say nothing of themselves; they hide what lies behind them.
  if (element.closest('[inert], [aria-hidden="true"]')) return true
  const topmost = [...document.querySelectorAll('[aria-modal="true"]:not([data-state="closed"])')].at(-1)
  if (!topmost || topmost.contains(element)) return false
  // A floating window or a sheet that was opened from the modal layer is drawn after it.
  const dialog = element.closest('[role="dialog"]')
  if (dialog && topmost.compareDocumentPosition(dialog) & Node.DOCUMENT_POSITION_FOLLOWING) return false
  return !element.closest('[data-orvek-floating-layer], [data-radix-popper-content-wrapper]')
}
