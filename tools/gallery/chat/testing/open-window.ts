import { createOrvekTransport } from '@quendal/backend/transport'
import { createRunRegistry } from '@quendal/intelligence/registry'
import type { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import { Chat } from '../chat'
import type { OpenWindows } from '../open-windows'

export const PERSON = 'ada'
const ORG = 'aaaaaaaa-0000-4000-8000-000000000001'

/** A window on the chat. What it still does after it was closed reaches nobody. */
export function openWindow(
  service: ReturnType<typeof agentsInProcess>,
  storage: Map<string, string>,
  windows?: OpenWindows,
) {
  const life = new AbortController()
  const { signal: gone } = life
  const transport = createOrvekTransport({
    baseUrl: 'https://agents.test',
    credentials: { kind: 'scoped', token: PERSON },
    fetchImpl: (address, options) =>
      gone.aborted
        ? new Promise(() => {})
        : service.fetch(address, {
            ...options,
            signal: options.signal ? AbortSignal.any([options.signal, gone]) : gone,
          }),
  })
  const chat = new Chat({
    transport,
    person: PERSON,
    organizationId: ORG,
    conversationId: 'c',
    ...(windows && { windows }),
    engine: { registry: createRunRegistry() },
    storage: {
      getItem: (name) => storage.get(name) ?? null,
      setItem: (name, value) => void (gone.aborted || storage.set(name, value)),
      removeItem: (name) => void (gone.aborted || storage.delete(name)),
    },
  })
  return {
    chat,
    close() {
      life.abort()
      chat.close()
    },
  }
}
