import type { OrvekTransport } from '@quendal/backend/transport'
import { OrvekApiError } from '@quendal/backend/wire'
import { operationsByLink, type RuntimeOperation } from '../operations'
import { wasStopped } from '../own-runs'
import { RunRefused, TIMED_OUT } from '../refusals'
import { CallService } from '../tool-calls/router/service'

const RUNS_READ_MS = 8000
const RUNS_READ = 5
const WAITING_STATUSES: readonly unknown[] = ['paused', 'waiting_input', 'suspended']

/** The newest runs of a conversation, newest first. */
export interface ConversationRuns {
  readonly operations: readonly RuntimeOperation[]
  /** The runs that wait for a page to answer their tool calls. A new turn would end their work. */
  readonly owed: readonly string[]
}

const idsOf = ({ root_request_id: root, request_id: request }: RuntimeOperation) =>
  [root, request].filter((id) => typeof id === 'string' && id !== '') as string[]

const isWaiting = ({ is_terminal: isTerminal, waiting_input: waitsForInput, status }: RuntimeOperation) =>
  !isTerminal && (waitsForInput === true || WAITING_STATUSES.includes(status))

async function readOwedRuns(
  transport: OrvekTransport,
  conversationId: string,
  signal: AbortSignal,
): Promise<readonly string[]> {
  try {
    const calls = await new CallService(conversationId, () => transport).pending(signal)
    return calls.flatMap(({ requestId }) => requestId ?? [])
  } catch (failure) {
    // A server without tool calls has none that wait.
    if (failure instanceof OrvekApiError && failure.status === 404) return []
    throw failure
  }
}

async function readRuns(transport: OrvekTransport, conversationId: string, limit: number, signal: AbortSignal) {
  const read = await operationsByLink(transport, 'conversation', conversationId, { limit, signal })
  const operations = read?.operations ?? []
  // The operations alone don't tell whether a run waits for a page or for the person. Only the first is in the way of a
  // new message.
  const owed = operations.some(isWaiting) ? await readOwedRuns(transport, conversationId, signal) : []
  return { operations, owed }
}

export async function readConversationRuns(
  transport: OrvekTransport,
  conversationId: string,
  limit = RUNS_READ,
): Promise<ConversationRuns> {
  const late = new AbortController()
  const timedOut = Promise.withResolvers<never>()
  const timer = setTimeout(() => {
    const details = `The runs of conversation ${conversationId} did not answer within ${RUNS_READ_MS} ms.`
    const sentence = "We couldn't see whether this chat is still answering, so nothing was sent."
    timedOut.reject(new RunRefused(TIMED_OUT, sentence, details))
    late.abort()
  }, RUNS_READ_MS)
  try {
    return await Promise.race([readRuns(transport, conversationId, limit, late.signal), timedOut.promise])
  } finally {
    clearTimeout(timer)
  }
}

/**
 * The id of the run that is answering; null when there is none. A run that was stopped here doesn't count, though the
 * service may still call it open.
 */
export function openRunOf(
  { operations, owed }: ConversationRuns,
  isOwn: (requestId: string) => boolean = () => false,
): string | null {
  for (const operation of operations) {
    const ids = idsOf(operation)
    if (operation.is_terminal || (isWaiting(operation) && !ids.some((id) => owed.includes(id)))) continue
    const [id] = ids
    if (id && !wasStopped(ids) && !isOwn(id)) return id
  }
  return null
}
