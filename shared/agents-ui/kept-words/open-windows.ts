import { pageWindow } from '@quendal/kit/page-window'
import { fieldOf } from '@quendal/kit/unknown-value'

/** What a window hears from the others of its chat. */
export interface WindowNews {
  /** Another window has changed what people have written. */
  words(): void
  /** Something has happened in the chat, such as a new answer. */
  chat(): void
}

/** Knows which windows of a chat are open, and lets them tell each other what happens. */
export interface OpenWindows {
  /** Counts the window as open until it is closed, or is simply gone. `name` is the chat's. */
  enter(id: string, name: string, news: WindowNews, closing: AbortSignal): void
  isOpen(id: string): Promise<boolean>
  /** Has the other windows of the chat look at it. */
  tell(id: string, name: string): void
}

const CHANNEL = 'quendal.chat'
const nameOf = (id: string) => `quendal.chat.window.${id}`

/** Each window holds a lock, which the browser takes back even from one that has crashed. */
export const lockedWindows: OpenWindows = {
  enter(id, name, news, closing) {
    const channel = new BroadcastChannel(CHANNEL)
    channel.addEventListener('message', ({ data }) => {
      if (data.name === name && data.from !== id) news.chat()
    })
    const hear = (event: Event) => {
      if (fieldOf(event, 'key') === name) news.words()
    }
    pageWindow()?.addEventListener('storage', hear)
    const untilClosed = () =>
      new Promise<void>((resolve) => closing.addEventListener('abort', () => resolve(), { once: true }))
    void navigator.locks.request(nameOf(id), untilClosed)
    closing.addEventListener('abort', () => {
      channel.close()
      pageWindow()?.removeEventListener('storage', hear)
    })
  },
  async isOpen(id) {
    const { held = [] } = await navigator.locks.query()
    return held.some(({ name }) => name === nameOf(id))
  },
  tell(id, name) {
    const channel = new BroadcastChannel(CHANNEL)
    channel.postMessage({ from: id, name })
    channel.close()
  },
}
