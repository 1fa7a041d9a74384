import type { TellParent } from './tell-parent'

/** Has the page around the frame open what stands behind a placeholder, when a person presses it. */
export function openForeign(tell: TellParent, marker: string, openMessage: string): void {
  function open(event: Event): void {
    if (!event.isTrusted) return
    if (event instanceof KeyboardEvent && event.key !== 'Enter' && event.key !== ' ') return
    const placeholder = event.target instanceof Element ? event.target.closest(`[${marker}]`) : null
    if (!placeholder) return
    event.preventDefault()
    tell({ type: openMessage, url: placeholder.getAttribute(marker) })
  }
  document.addEventListener('click', open)
  document.addEventListener('keydown', open)
}
