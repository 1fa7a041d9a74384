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

/** The tab stops inside that are drawn. */
export const tabbablesIn = (root: Element): HTMLElement[] => tabStopsIn(root).filter(isDrawn)

/** The trigger that names this content as what it controls. */
export function triggerOf(content: Element): HTMLElement | null {
  return content.id ? content.ownerDocument.querySelector(`[aria-controls="${CSS.escape(content.id)}"]`) : null
}
