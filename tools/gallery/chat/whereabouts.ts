import type { KeptMessage } from '@quendal/agents-ui/kept-words/kept-words'
import { cancelRun, readServerCode, withdrawTurn } from '@quendal/intelligence/requests'
import { fieldOf } from '@quendal/kit/unknown-value'
import { type ChatService, isLive, type SavedChat, type SavedMessage } from './saved-chat'

/** "open": it can't be told yet. */
type Whereabouts = { readonly kind: 'nowhere' | 'open' } | { readonly kind: 'arrived'; readonly lineId?: string }

/** By how much the clocks of page and service may differ. */
const CLOCK_SKEW_MS = 5000
/**
 * A line that is put into the inbox can't be called off, so its words don't come back before it must have arrived. Time
 * in which the computer slept doesn't count.
 */
const LATE_LINE_MS = 20_000

const NOWHERE = { kind: 'nowhere' } as const
const OPEN = { kind: 'open' } as const
const ARRIVED = { kind: 'arrived' } as const

const isSaved = ({ requestIds }: KeptMessage, messages: readonly SavedMessage[]) =>
  messages.some(({ request_id: id }) => requestIds.includes(id))

/** The line that the message has become, and not another message of the same words. */
function lineOf({ id, text, queuedAt }: KeptMessage, { lines }: SavedChat, kept: readonly KeptMessage[]) {
  if (queuedAt === undefined) return undefined
  const others = kept.filter((one) => one.id !== id).map(({ lineId }) => lineId)
  return lines.find(
    (line) =>
      line.content.text === text &&
      !others.includes(line.id) &&
      Date.parse(line.created_at) >= queuedAt - CLOCK_SKEW_MS,
  )
}

/**
 * Finds out whether the service has a message of which nobody has heard any more. `lookedForMs`: since when this window
 * has been looking for it.
 */
export async function findMessage(
  message: KeptMessage,
  saved: SavedChat,
  kept: readonly KeptMessage[],
  { transport, readMessages }: ChatService,
  lookedForMs: number,
): Promise<Whereabouts> {
  const { requestIds, queuedAt } = message
  if (isSaved(message, saved.messages)) return ARRIVED
  const line = lineOf(message, saved, kept)
  if (line) return { kind: 'arrived', lineId: line.id }
  if (saved.runs.operations.some((run) => isLive(run) && requestIds.includes(run.request_id ?? ''))) return OPEN
  if (queuedAt !== undefined && lookedForMs < LATE_LINE_MS) return OPEN
  // A request that is cancelled before it comes never runs, so the words can't arrive behind our back.
  for (const requestId of requestIds) await cancelRun(transport, requestId)
  return requestIds.length > 0 && isSaved(message, (await readMessages()) ?? []) ? ARRIVED : NOWHERE
}

const isStatus = (failure: unknown, status: number) => fieldOf(failure, 'status') === status

/** Takes the message back once more, because the window that has begun it may have closed before it was done. */
export async function takeBackAgain(message: KeptMessage, service: ChatService): Promise<Whereabouts> {
  const { transport, conversationId, inbox } = service
  const { lineId, requestIds } = message
  if (lineId !== undefined) {
    try {
      return (await inbox.withdraw(conversationId, lineId)) === 'withdrawn' ? NOWHERE : ARRIVED
    } catch (failure) {
      // The first request took it out.
      if (isStatus(failure, 404)) return NOWHERE
      throw failure
    }
  }
  for (const requestId of requestIds) {
    await cancelRun(transport, requestId)
    try {
      await withdrawTurn(transport, conversationId, requestId)
    } catch (failure) {
      if (isStatus(failure, 409)) return readServerCode(failure) === 'turn_not_stopped' ? OPEN : ARRIVED
      // The service never had it.
      if (!isStatus(failure, 404)) throw failure
    }
  }
  return NOWHERE
}
