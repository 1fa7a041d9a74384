import { listen } from '@quendal/data/listeners'
import { bindDiagnostics } from '@quendal/intelligence/tool-calls/diagnostics'

const listeners = new Set<() => void>()
let messages: readonly string[] = []

/** What the chat has reported since the page was opened. */
export const reported = {
  getSnapshot: () => messages,
  subscribe: (listener: () => void) => listen(listeners, listener),
}

/** Shows reports on the page, where a product would send them to its makers. */
export function showDiagnostics(): void {
  bindDiagnostics({
    record({ message }) {
      messages = [...messages, message]
      for (const listener of [...listeners]) listener()
      return `kit-${messages.length}`
    },
  })
}
