import { flag } from '@quendal/design-system/attributes'
import { isImeKey } from '@quendal/kit/keys'
import { isScriptAddress, openWindow } from '@quendal/kit/outbound'
import type { KeyboardEvent, MouseEvent } from 'react'

/** A press on these is for them. Each table marks its own cells that don't open. */
const KEEPS_PRESS = [
  'a, button, input, select, textarea, label, [contenteditable=true]',
  '[role^=menuitem], [role=checkbox], [role=button], [role=combobox]',
  '[data-lite-cell-no-open], [data-orvek-cell-no-open], [data-orvek-cell-control]',
  '[data-orvek-table-group-select], [data-orvek-table-group-actions]',
].join()

/** The press ended a selection of text here. */
function selectsTextIn(element: Element): boolean {
  const selection = document.getSelection()
  return selection !== null && !selection.isCollapsed && selection.containsNode(element, true)
}

type Modifiers = Pick<MouseEvent, 'metaKey' | 'ctrlKey' | 'shiftKey'>

interface RowOpening {
  readonly href: string | null | undefined
  readonly open: (() => unknown) | undefined
}

function openRow({ href, open }: RowOpening, element: HTMLElement, pressed: Modifiers) {
  if (href && !isScriptAddress(href) && (pressed.metaKey || pressed.ctrlKey || pressed.shiftKey)) {
    openWindow(href, '_blank', 'noopener')
  } else if (open) open()
  // The page's own links know how to go there.
  else element.querySelector<HTMLElement>('[data-lite-row-link]')?.click()
}

/**
 * Whether a click on a row, a card or a group is for that itself: not for a control in it, nor the second half of a
 * double press, nor the end of a selection of text.
 */
export function isRowPress({ currentTarget, target, detail, defaultPrevented }: MouseEvent<HTMLElement>): boolean {
  if (detail > 1 || defaultPrevented) return false
  // React's events also rise from menus that were opened here and lie elsewhere in the page.
  if (!(target instanceof Element) || !currentTarget.contains(target)) return false
  const keeper = target.closest(KEEPS_PRESS)
  return !(keeper && currentTarget.contains(keeper)) && !selectsTextIn(currentTarget)
}

/** What makes a row open, by the mouse and by Enter. */
export function rowOpeningProps(opening: RowOpening) {
  return {
    'data-opens': flag(opening.open || opening.href),
    onMouseDown(event: MouseEvent<HTMLElement>) {
      // It would select the text from the last press to this one.
      if (event.shiftKey) event.preventDefault()
    },
    onClick(event: MouseEvent<HTMLElement>) {
      if (isRowPress(event)) openRow(opening, event.currentTarget, event)
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const { currentTarget, target, key } = event
      if (target !== currentTarget || key !== 'Enter' || isImeKey(event)) return
      event.preventDefault()
      if (!event.repeat) openRow(opening, currentTarget, event)
    },
  }
}
