import { bindDiagnostics } from '@quendal/intelligence/tool-calls/diagnostics'
import { createStore } from '@quendal/kit/listeners'

const messages = createStore<readonly string[]>([], 'The list of reports threw')

/** What the chat has reported since the page was opened. */
export const reported = { getSnapshot: messages.get, subscribe: messages.subscribe }

/** Shows reports on the page, where a product would send them to its makers. */
export function showDiagnostics(): void {
  bindDiagnostics({
    record({ message }) {
      messages.set([...messages.get(), message])
      return `gallery-${messages.get().length}`
    },
  })
}
