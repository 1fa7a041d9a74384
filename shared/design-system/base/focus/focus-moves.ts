import { tabStopsIn } from '../focusable'

/** The element that has the keyboard; none while it is nowhere. */
export function focusedElement(): HTMLElement | undefined {
  if (typeof document === 'undefined') return undefined
  const { activeElement, body, documentElement } = document
  const isNowhere = !activeElement?.isConnected || activeElement === body || activeElement === documentElement
  return isNowhere ? undefined : (activeElement as HTMLElement)
}

export function focusInPlace(element: HTMLElement | null | undefined): void {
  element?.focus({ preventScroll: true })
}

export const isDrawn = (element: Element): boolean => element.getClientRects().length > 0

/** Whether most of it is in the window, or as much as fills half of that. */
export function isInSight(element: Element): boolean {
  const { top, bottom, height } = element.getBoundingClientRect()
  const seen = Math.min(bottom, window.innerHeight) - Math.max(top, 0)
  return height > 0 && seen >= Math.min(height, window.innerHeight) / 2
}

/** The tab stops inside that are drawn. */
export const tabbablesIn = (root: Element): HTMLElement[] => tabStopsIn(root).filter(isDrawn)

/** The trigger that names this content as what it controls. */
export function triggerOf(content: Element): HTMLElement | null {
  return content.id ? content.ownerDocument.querySelector(`[aria-controls="${CSS.escape(content.id)}"]`) : null
}
