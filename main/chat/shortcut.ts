import { isChatKey } from '@quendal/bridges/contract'
import type { KeyPress, Page } from '@quendal/window-layer/port'

function isChatShortcut(press: Omit<KeyPress, 'cancel'>): boolean {
  return press.type === 'keyDown' && isChatKey(press)
}

/** Takes the shortcut from the page, and from the menu, which would toggle the chat a second time. */
export function onChatShortcut(page: Page, toggle: () => void, chatOn: () => boolean = () => true): void {
  page.on('key', (press) => {
    if (!isChatShortcut(press) || !chatOn()) return
    press.cancel()
    if (!press.repeated) toggle()
  })
}
