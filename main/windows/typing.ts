import type { KeyPress, Page } from '@quendal/window-layer/port'

const typedIn = new WeakSet<Page>()
const usedPages = new WeakSet<Page>()

/** Whether the key writes something, or pastes it. The others only lead through a page, as the space bar does outside of a field. */
function writes({ type, key, control, meta }: KeyPress): boolean {
  const isLetter = type === 'keyDown' && key !== ' ' && [...key].length === 1
  return isLetter && ((!control && !meta) || key.toLowerCase() === 'v')
}

/** To be called for a page before somebody can type in it. `throughLoads`: what is typed is still there after a load. */
export function noteTyping(page: Page, { throughLoads = false } = {}): void {
  page.on('key', (press) => {
    if (writes(press)) typedIn.add(page)
  })
  page.once('input', () => usedPages.add(page))
  page.on(throughLoads ? 'emptied' : 'navigated', () => typedIn.delete(page))
}

/** Whether somebody has typed in what the page shows. */
export const isTypedIn = (page: Page): boolean => typedIn.has(page)

/** Whether the keyboard or the pointer has been in it at all. Words can come by the pointer alone, as pasted ones do. */
export const isUsed = (page: Page): boolean => usedPages.has(page)
