/** The nearest element around that scrolls vertically, other than the page itself. */
export function scrollAreaOf(element: Element | null): HTMLElement | undefined {
  let area = element?.parentElement
  while (area && area !== document.body && area !== document.documentElement) {
    if (/^(?:auto|scroll|overlay)$/.test(getComputedStyle(area).overflowY)) return area
    area = area.parentElement
  }
  return undefined
}
