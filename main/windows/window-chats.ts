import { messageOf } from '@quendal/desktop-plumbing/message-of'
import type { Page } from '@quendal/window-layer/port'
import type { Services } from '../services'
import type { OpenWindows } from './open-windows'

/** The chat of an app's window, whichever form that has. */
export class WindowChats {
  readonly #host: Pick<Services, 'builtChats' | 'record'>
  readonly #windows: OpenWindows

  constructor(host: Pick<Services, 'builtChats' | 'record'>, windows: OpenWindows) {
    this.#host = host
    this.#windows = windows
  }

  chatOn(key: string | null): boolean {
    const entry = this.#windows.get(key)
    if (entry?.form === 'built') return this.#host.builtChats.builtChatOn(entry.window)
    return entry?.opened?.chat?.on === true
  }

  toggleChat(key: string): void {
    const { builtChats, record } = this.#host
    const entry = this.#windows.get(key)
    if (entry?.form === 'built') {
      builtChats
        .toggleBuiltChat(entry.window)
        .catch((error: unknown) => record({ what: 'chat-not-opened', message: messageOf(error), profile: key }))
    } else if (entry?.opened && this.chatOn(key)) entry.chat.toggle(entry.opened)
  }

  resetChat(key: string): void {
    const entry = this.#windows.get(key)
    if (entry?.form === 'built') this.#host.builtChats.resetBuiltChat(entry.window)
    else entry?.chat.reset()
  }

  /** The app whose page or chat this is. */
  keyOf(page: Page): string | null {
    const shows = this.#windows
      .all()
      .find((entry) => entry.page === page || (entry.form === 'quick' && entry.chat.owns(page)))
    return shows?.key ?? null
  }
}
