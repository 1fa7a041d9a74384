import type { OrvekTransport } from '@quendal/backend/transport'
import type { RuntimeOperation } from '@quendal/intelligence/operations'
import type { InboxClient, InboxLine } from '@quendal/intelligence/queue'
import { type ConversationRuns, readConversationRuns } from '@quendal/intelligence/queue/conversation-runs'
import { fieldOf } from '@quendal/kit/unknown-value'

export interface SavedMessage {
  readonly id: string
  readonly role: 'user' | 'assistant'
  readonly text: string
  /** The turn that it belongs to. */
  readonly request_id: string
}

/** A chat as the service has it. */
export interface ChatService {
  readonly transport: OrvekTransport
  readonly conversationId: string
  readonly inbox: InboxClient
  /** Null when there is no such conversation yet. */
  readonly readMessages: () => Promise<readonly SavedMessage[] | null>
}

/** How a turn has ended that was not finished. */
export type BrokenOff = 'failed' | 'stopped'

/** What goes on in a chat, without what was said. */
interface ChatActivity {
  readonly exists: boolean
  /** All lines of the inbox, also those that the agent has by now. */
  readonly lines: readonly InboxLine[]
  /** Newest first. */
  readonly runs: ConversationRuns
}

export interface SavedChat extends ChatActivity {
  readonly messages: readonly SavedMessage[]
}

/** So many of the last turns tell how they have ended. */
const RUNS_READ = 50

export const isLive = (operation: RuntimeOperation) =>
  !operation.is_terminal && !operation.waiting_input && operation.status === 'running'

export async function readActivity({ transport, conversationId, inbox }: ChatService): Promise<ChatActivity> {
  const [runs, lines] = await Promise.all([
    readConversationRuns(transport, conversationId, RUNS_READ),
    inbox.lines(conversationId).catch((failure: unknown) => {
      // A new conversation has no inbox.
      if (fieldOf(failure, 'status') === 404) return null
      throw failure
    }),
  ])
  return { exists: lines !== null, lines: lines ?? [], runs }
}

/** Reads runs and inbox before the messages, so that what moves from there to here meanwhile isn't missed. */
export async function readSavedChat(service: ChatService): Promise<SavedChat> {
  const activity = await readActivity(service)
  const messages = await service.readMessages()
  return { ...activity, exists: activity.exists || messages !== null, messages: messages ?? [] }
}

/** The run that is answering right now. */
export function liveRunOf({ runs }: ChatActivity): string | null {
  return runs.operations.find(isLive)?.request_id ?? null
}

/** The run that waits for the person's answer to its question. Only the newest can: a newer turn ends the waiting. */
export function askingRunOf({ runs: { operations, owed } }: ChatActivity): string | null {
  const [newest] = operations
  const id = newest?.request_id
  return id && !newest.is_terminal && newest.waiting_input && !owed.includes(id) ? id : null
}

const BROKEN_OFF = new Map<unknown, BrokenOff>([
  ['failed', 'failed'],
  ['cancelled', 'stopped'],
])

export function brokenOffOf({ runs }: ChatActivity): ReadonlyMap<string, BrokenOff> {
  const known = new Map<string, BrokenOff>()
  for (const { request_id: id, status } of runs.operations) {
    const how = BROKEN_OFF.get(status)
    if (id && how) known.set(id, how)
  }
  return known
}
