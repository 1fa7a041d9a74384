import type { wordsBefore } from '@quendal/kit/words-before'

/**
 * A double press means one thing. Where its first half has taken a row away, another one stands there by now, and the second
 * half does nothing to that.
 */
export function ignoreSecondHalves(page: Document, saidAhead: typeof wordsBefore): void {
  const buttons = 'button, a[href]'
  let first: Element | null = null
  let firstLook = ''
  /** A page may draw everything anew at each press, with other numbers where it counts them. */
  function lookOf(button: Element | null): string {
    const words = `${saidAhead(button)} ${button?.textContent}`.replaceAll(/\p{Nd}+/gu, '')
    return `${page.querySelectorAll(buttons).length} ${words}`
  }
  const hear = (event: MouseEvent) => {
    const { target, detail } = event
    const button = target instanceof Element ? target.closest(buttons) : null
    if (detail === 1) {
      first = button
      firstLook = lookOf(button)
    } else if (detail === 2 && button && button !== first && lookOf(button) !== firstLook) {
      event.preventDefault()
      event.stopImmediatePropagation()
    }
  }
  page.addEventListener('click', hear, true)
}
