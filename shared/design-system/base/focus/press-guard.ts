/*
 * Sends a click back to the element that was pressed when the content moved under the pointer. The
 * press is stored by content element at pointer down, marked by a scroll, dropped by a cancel and
 * used up by the next click. The caller's own handlers run first, so a click they prevent is left
 * alone.
 */
import type { DOMAttributes, MouseEvent } from 'react'

/**
 * Both limits are inclusive: a release 3 px right and 4 px down is 5 px away and counts, while 5
 * and 5 make about 7.1 and do not.
 */
const CLICK_WITHIN_MS = 1000
const CLICK_WITHIN_PX = 6

type GuardHandlers<Content> = Pick<
  DOMAttributes<Content>,
  'onPointerDownCapture' | 'onPointerCancelCapture' | 'onScrollCapture' | 'onClickCapture'
>

interface Press {
  readonly at: number
  readonly moving: boolean
  readonly element: Element
  readonly x: number
  readonly y: number
  scrolled: boolean
}

/** By content element, so that a redraw between press and release, which makes the handlers anew, forgets nothing. */
const presses = new WeakMap<EventTarget, Press>()

const isPlain = (event: MouseEvent) =>
  !event.button && !event.metaKey && !event.ctrlKey && !event.shiftKey && !event.altKey

function missedItsTarget(press: Press, click: MouseEvent): boolean {
  const { target } = click
  if (click.defaultPrevented || !isPlain(click) || press.scrolled || !press.element.isConnected) return false
  if (!(target instanceof Element) || press.element.contains(target)) return false
  // When press and release hit different elements, the browser clicks their common ancestor, hence
  // `contains`. Only content that was moving at the press may also lose its click to an unrelated
  // element.
  return (
    (press.moving || target.contains(press.element)) &&
    performance.now() - press.at <= CLICK_WITHIN_MS &&
    Math.hypot(click.clientX - press.x, click.clientY - press.y) <= CLICK_WITHIN_PX
  )
}

/** Capture handlers that send a click to what was pressed, when the content shifted between press and release. */
export function pressKeepsItsTarget<Content extends Element>(
  handlers: GuardHandlers<Content> = {},
  { moving }: { moving?(): boolean } = {},
): Required<GuardHandlers<Content>> {
  return {
    onPointerDownCapture(event) {
      handlers.onPointerDownCapture?.(event)
      const { target, currentTarget, clientX: x = 0, clientY: y = 0 } = event
      if (!isPlain(event) || !(target instanceof Element)) return void presses.delete(currentTarget)
      const at = performance.now()
      presses.set(currentTarget, { at, moving: moving?.() === true, element: target, x, y, scrolled: false })
    },
    onPointerCancelCapture(event) {
      handlers.onPointerCancelCapture?.(event)
      presses.delete(event.currentTarget)
    },
    onScrollCapture(event) {
      handlers.onScrollCapture?.(event)
      const press = presses.get(event.currentTarget)
      if (press) press.scrolled = true
    },
    onClickCapture(event) {
      handlers.onClickCapture?.(event)
      const press = presses.get(event.currentTarget)
      // Forgotten before the new click is sent, which passes through this handler again and must
      // find no press.
      presses.delete(event.currentTarget)
      if (!press || !missedItsTarget(press, event)) return
      event.stopPropagation()
      event.preventDefault()
      // A dispatched click does not focus a text field by itself.
      press.element.closest<HTMLElement>("input, textarea, select, [contenteditable='true']")?.focus()
      const { clientX, clientY } = event
      const init = { bubbles: true, cancelable: true, clientX, clientY, detail: 1 }
      press.element.dispatchEvent(new window.MouseEvent('click', init))
    },
  }
}
