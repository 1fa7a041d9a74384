// The keyboard of panels that no Radix menu drives: one row is in the tab order, and the arrows move between rows.

import { isEditableElement } from '@quendal/kit/editable'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, type KeyboardEventHandler, type RefCallback, useCallback } from 'react'

/**
 * Remembers the tab stop in the DOM, so that a later pass without a wanted row can keep it.
 */
const STOP_ATTR = 'data-roving-stop'

const rowsOf = (panel: Element) => [
  ...panel.querySelectorAll<HTMLElement>('button.cm-item, a.cm-item, .cm-search input'),
]

/** What hides the panel as a whole (a modal layer above it) says nothing about its rows. */
function isEnabled(row: HTMLElement, panel: Element): boolean {
  // A hider inside the panel disables the row. One that is the panel itself or lies around it
  // contains the panel, and the row still counts as enabled.
  const hider = row.closest('[hidden], [aria-hidden="true"]')
  return !row.matches(':disabled') && (!hider || hider.contains(panel))
}

export function setRovingStop(panel: Element, wanted?: EventTarget | null): void {
  const rows = rowsOf(panel)
  const enabled = rows.filter((row) => isEnabled(row, panel))
  // First choice is the wanted row, then the row that was the stop before, then the first enabled
  // one. If none is enabled, `stop` is undefined and every row leaves the tab order.
  const stop = enabled.find((row) => row === wanted) ?? enabled.find((row) => row.hasAttribute(STOP_ATTR)) ?? enabled[0]
  for (const row of rows) {
    const tabIndex = row === stop ? '0' : '-1'
    if (row.getAttribute('tabindex') !== tabIndex) row.setAttribute('tabindex', tabIndex)
    row.toggleAttribute(STOP_ATTR, row === stop)
  }
}

export function useRovingMenuFocus(enabled: boolean | undefined): RefCallback<HTMLElement> {
  return useCallback(
    (panel) => {
      if (!panel || !enabled) return
      // Focus on something that is not a row matches nothing in `setRovingStop`, so the old stop
      // stays.
      const follow = ({ target }: FocusEvent) => setRovingStop(panel, target)
      const changes = new MutationObserver(() => setRovingStop(panel))
      setRovingStop(panel)
      panel.addEventListener('focusin', follow)
      // Rows that come, go or change their state may take the stop with them, hence the new pass.
      // `tabindex` and the stop mark are not in the filter, so the pass does not set off the
      // observer again.
      changes.observe(panel, { subtree: true, childList: true, attributeFilter: ['hidden', 'disabled', 'aria-hidden'] })
      return () => {
        panel.removeEventListener('focusin', follow)
        changes.disconnect()
      }
    },
    [enabled],
  )
}

export function rovingMenuKeys(event: KeyboardEvent<HTMLElement>): void {
  const { key, currentTarget: panel } = event
  const focused = document.activeElement
  // In a text field Home and End belong to the caret, while the up and down arrows still leave the
  // field.
  const movesCaret = (key === 'Home' || key === 'End') && isEditableElement(focused)
  if (!['ArrowDown', 'ArrowUp', 'Home', 'End'].includes(key) || movesCaret || isImeKey(event)) return
  const rows = rowsOf(panel).filter((row) => isEnabled(row, panel))
  const at = rows.indexOf(focused as HTMLElement)
  // With three rows, down from the last gives 3 % 3 = 0, and up from the first gives -1, which
  // `at` reads as the last. With the focus on no row, `at` is -1: down goes to the first, up to
  // the last.
  const next = { Home: 0, End: -1, ArrowDown: (at + 1) % rows.length, ArrowUp: Math.max(at, 0) - 1 }[key]
  // With no rows the remainder above is NaN, so this must come before `next` is used.
  if (rows.length === 0 || next === undefined) return
  event.preventDefault()
  // Only the focus moves here; the `focusin` listener then makes the row the new tab stop.
  rows.at(next)?.focus()
}

/** The caller's key handler, then the roving keys unless it used the key. */
export function withRovingKeys(roving: boolean | undefined, handler: KeyboardEventHandler<HTMLDivElement> | undefined) {
  return (event: KeyboardEvent<HTMLDivElement>): void => {
    handler?.(event)
    if (roving && !event.defaultPrevented) rovingMenuKeys(event)
  }
}
