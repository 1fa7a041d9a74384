import { isImeKey } from '@quendal/kit/keys'
import { isScriptAddress, openWindow } from '@quendal/kit/outbound'
import type { KeyboardEvent, MouseEvent } from 'react'

export interface RowOpening<Row> {
  onRowOpen?(row: Row): unknown
  getRowHref?(row: Row): string | null | undefined
}

/** A press on these is for them. */
const KEEPS_PRESS = 'a, button, input, select, textarea, [role^=menuitem], [role=checkbox], [data-lite-cell-no-open]'

/** The press ended a selection of text here. */
function selectsTextIn(element: Element): boolean {
  const selection = document.getSelection()
  return selection !== null && !selection.isCollapsed && selection.containsNode(element, true)
}

type Modifiers = Pick<MouseEvent, 'metaKey' | 'ctrlKey' | 'shiftKey'>

function openRow<Row>(row: Row, element: HTMLElement, pressed: Modifiers, { onRowOpen, getRowHref }: RowOpening<Row>) {
  const href = getRowHref?.(row)
  if (href && !isScriptAddress(href) && (pressed.metaKey || pressed.ctrlKey || pressed.shiftKey)) {
    openWindow(href, '_blank', 'noopener')
  } else if (onRowOpen) onRowOpen(row)
  // The page's own links know how to go there.
  else element.querySelector<HTMLElement>('[data-lite-link]')?.click()
}

function rowBeside(element: Element, key: string): Element | null | undefined {
  const rows = element.parentElement?.children
  if (key === 'ArrowDown') return element.nextElementSibling
  if (key === 'ArrowUp') return element.previousElementSibling
  if (key === 'Home') return rows?.[0]
  return key === 'End' ? rows?.[rows.length - 1] : undefined
}

/** What makes a row open, by the mouse and by keys. */
export function rowOpeningProps<Row>(row: Row, opening: RowOpening<Row>) {
  return {
    'data-opens': '',
    onMouseDown(event: MouseEvent<HTMLElement>) {
      // It would select the text from the last press to this one.
      if (event.shiftKey) event.preventDefault()
    },
    onClick(event: MouseEvent<HTMLElement>) {
      const { currentTarget, target } = event
      // React's events also rise from menus that were opened here and lie elsewhere in the page.
      if (!(target instanceof Element) || !currentTarget.contains(target) || event.defaultPrevented) return
      const keeper = target.closest(KEEPS_PRESS)
      if ((keeper && currentTarget.contains(keeper)) || selectsTextIn(currentTarget)) return
      openRow(row, currentTarget, event, opening)
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const { currentTarget, target, key } = event
      if (target !== currentTarget || isImeKey(event)) return
      if (key === 'Enter') {
        event.preventDefault()
        openRow(row, currentTarget, event, opening)
        return
      }
      const next = rowBeside(currentTarget, key)
      if (next === undefined) return
      event.preventDefault()
      if (next instanceof HTMLElement) next.focus()
    },
  }
}
