import type { OrvekTransport } from '@quendal/backend/transport'
import { operationsByLink, type RuntimeOperation } from '../operations'
import { wasStopped } from '../own-runs'
import { RunRefused, TIMED_OUT } from '../refusals'

const RUNS_READ_MS = 8000
const RUNS_READ = 5
const WAITING_STATUSES: readonly unknown[] = ['paused', 'waiting_input', 'suspended']

/** The newest runs of a conversation, as the service knows them. */
export async function readConversationRuns(
  transport: OrvekTransport,
  conversationId: string,
): Promise<readonly RuntimeOperation[]> {
  const late = new AbortController()
  const timedOut = Promise.withResolvers<never>()
  const timer = setTimeout(() => {
    const details = `The runs of conversation ${conversationId} did not answer within ${RUNS_READ_MS} ms.`
    const sentence = "We couldn't see whether this chat is still answering, so nothing was sent."
    timedOut.reject(new RunRefused(TIMED_OUT, sentence, details))
    late.abort()
  }, RUNS_READ_MS)
  try {
    const options = { limit: RUNS_READ, signal: late.signal }
    const read = operationsByLink(transport, 'conversation', conversationId, options)
    return (await Promise.race([read, timedOut.promise]))?.operations ?? []
  } finally {
    clearTimeout(timer)
  }
}

/** The id of the run that is answering; null when there is none. A run that was stopped here just hasn't noticed yet. */
export function openRunOf(
  operations: readonly RuntimeOperation[],
  isOwn: (requestId: string) => boolean = () => false,
): string | null {
  for (const { root_request_id: root, request_id: request, ...operation } of operations) {
    if (operation.is_terminal || operation.waiting_input || WAITING_STATUSES.includes(operation.status)) continue
    const ids = [root, request].filter((id) => typeof id === 'string')
    const [id] = ids.filter((one) => one !== '')
    if (id && !wasStopped(ids) && !isOwn(id)) return id
  }
  return null
}
