import { flag } from '@quendal/design-system/attributes'
import { isImeKey } from '@quendal/kit/keys'
import { isScriptAddress, openWindow } from '@quendal/kit/outbound'
import type { KeyboardEvent, MouseEvent } from 'react'

/** A press on these is for them. */
const KEEPS_PRESS = 'a, button, input, select, textarea, [role^=menuitem], [role=checkbox], [data-lite-cell-no-open]'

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

/** What makes a row open, by the mouse and by Enter. */
export function rowOpeningProps(opening: RowOpening) {
  return {
    'data-opens': flag(opening.open || opening.href),
    onMouseDown(event: MouseEvent<HTMLElement>) {
      // It would select the text from the last press to this one.
      if (event.shiftKey) event.preventDefault()
    },
    onClick(event: MouseEvent<HTMLElement>) {
      const { currentTarget, target, detail } = event
      // The second half of a double press would open the row once more.
      if (detail > 1) return
      // React's events also rise from menus that were opened here and lie elsewhere in the page.
      if (!(target instanceof Element) || !currentTarget.contains(target) || event.defaultPrevented) return
      const keeper = target.closest(KEEPS_PRESS)
      if ((keeper && currentTarget.contains(keeper)) || selectsTextIn(currentTarget)) return
      openRow(opening, currentTarget, event)
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const { currentTarget, target, key } = event
      if (target !== currentTarget || key !== 'Enter' || isImeKey(event)) return
      event.preventDefault()
      if (!event.repeat) openRow(opening, currentTarget, event)
    },
  }
}
