/** Knows which windows of a chat are open. */
export interface OpenWindows {
  /** Counts the window as open until it is closed, or is simply gone. */
  enter(id: string, closing: AbortSignal): void
  isOpen(id: string): Promise<boolean>
}

const nameOf = (id: string) => `gallery.chat.window.${id}`

/** Each window holds a lock, which the browser takes back even from one that has crashed. */
export const lockedWindows: OpenWindows = {
  enter(id, closing) {
    const untilClosed = () =>
      new Promise<void>((resolve) => closing.addEventListener('abort', () => resolve(), { once: true }))
    void navigator.locks.request(nameOf(id), untilClosed)
  },
  async isOpen(id) {
    const { held = [] } = await navigator.locks.query()
    return held.some(({ name }) => name === nameOf(id))
  },
}
