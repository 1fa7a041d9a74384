/*
 * Opens chats for tests, with a map as storage and agents in the same process as the network. Each
 * window has one abort signal that its transport and its storage both obey, so closing cuts it off
 * from either. Windows that are given the same `TestWindows` hear of each other's news and of
 * writes into the storage.
 */
import type { OpenWindows, WindowNews } from '@quendal/agents-ui/kept-words/open-windows'
import { createOrvekTransport } from '@quendal/backend/transport'
import { createRunRegistry } from '@quendal/intelligence/registry'
import { withSignals } from '@quendal/kit/joined-signals'
import type { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import { Chat } from '../chat'
import { readDemoMessages } from '../read-messages'

export const PERSON = 'ada'
const ORG = 'aaaaaaaa-0000-4000-8000-000000000001'

/** Windows that know of each other, without a browser. */
export class TestWindows implements OpenWindows {
  readonly #open = new Map<string, WindowNews>()

  enter(id: string, _name: string, news: WindowNews, closing: AbortSignal): void {
    this.#open.set(id, news)
    closing.addEventListener('abort', () => void this.#open.delete(id))
  }

  isOpen = async (id: string) => this.#open.has(id)

  tell(from: string): void {
    for (const [id, news] of this.#open) if (id !== from) news.chat()
  }

  /** What a browser does when one of them has written into the storage. */
  storageChanged(): void {
    // Runs in the middle of `setItem` and reaches the window that wrote as well.
    for (const news of this.#open.values()) news.words()
  }
}

/** A window on the chat. What it still does after it was closed reaches nobody. */
export function openWindow(
  service: ReturnType<typeof agentsInProcess>,
  storage: Map<string, string>,
  { windows }: { readonly windows?: TestWindows } = {},
) {
  const life = new AbortController()
  const { signal: gone } = life
  const transport = createOrvekTransport({
    baseUrl: 'https://agents.test',
    credentials: { kind: 'scoped', token: PERSON },
    // After closing, a request stays pending for good instead of failing, so the chat gets no
    // failure to react to. Requests already under way are aborted through the joined signal.
    fetchImpl: (address, options) =>
      gone.aborted
        ? new Promise(() => {})
        : withSignals([options.signal, gone], (signal) => service.fetch(address, { ...options, signal })),
  })
  const chat = new Chat({
    transport,
    person: PERSON,
    organizationId: ORG,
    conversationId: 'c',
    agent: 'demo',
    surface: 'test',
    readMessages: () => readDemoMessages(transport, 'c'),
    ...(windows && { windows }),
    engine: { registry: createRunRegistry() },
    storage: {
      getItem: (name) => storage.get(name) ?? null,
      setItem(name, value) {
        // A late write would change what the next window on the same map finds.
        if (gone.aborted) return
        storage.set(name, value)
        windows?.storageChanged()
      },
      removeItem: (name) => void (gone.aborted || storage.delete(name)),
    },
  })
  return {
    chat,
    close() {
      // Comes first, so that whatever `chat.close()` still sends or stores is lost, as with a
      // window that is suddenly gone.
      life.abort()
      chat.close()
    },
  }
}
