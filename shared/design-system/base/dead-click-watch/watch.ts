import { deadClickSlot } from '../press/dead-click'
import { listenForAnswers } from './answers'
import { toggledItsPopup } from './popup-triggers'

/** A press that has shown nothing for so long is dead. */
export const DEAD_CLICK_WINDOW_MS = 1500

const LONGEST_LABEL = 80

const isOn = (state: string | null) => state !== null && state !== 'false'

/** What is chosen already has nothing more to do. */
const looksSelected = (element: Element): boolean =>
  ['aria-pressed', 'aria-selected', 'aria-checked'].some((name) => element.getAttribute(name) === 'true') ||
  ['aria-current', 'data-selected'].some((name) => isOn(element.getAttribute(name))) ||
  ['active', 'on'].includes(element.getAttribute('data-state') ?? '')

function labelOf(element: Element): string {
  const name = element.getAttribute('aria-label')?.trim()
  return (name || element.textContent.replace(/\s+/g, ' ').trim()).slice(0, LONGEST_LABEL)
}

function report(label: string, path: string): void {
  const { seen, reporter } = deadClickSlot()
  const key = `${path}::${label}`
  if (seen.has(key)) return
  seen.add(key)
  try {
    reporter?.({ label, path })
  } catch (error) {
    console.error('[press] the dead-click reporter threw', error)
  }
}

/** Looks at the page for a while after a press, and reports the press when nothing has happened. */
export function watch(element: Element): void {
  if (!deadClickSlot().reporter || typeof document === 'undefined' || typeof MutationObserver === 'undefined') return
  if (looksSelected(element) || toggledItsPopup(element)) return
  const label = labelOf(element)
  const { pathname } = location
  const endListening = listenForAnswers()
  setTimeout(() => {
    if (!endListening()) report(label, pathname)
  }, DEAD_CLICK_WINDOW_MS)
}
