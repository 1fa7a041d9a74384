/*
 * Describes the requests to a conversation's inbox and turns the service's answer into typed
 * lines. `readInboxLines` fills in what is absent and numbers the lines by their place in the
 * answer; `waitingLines` picks the person's pending words from them and sorts by that number. Both
 * return new arrays.
 */
import type { BackendOperation } from '@quendal/backend'
import { fieldOf, isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'

/** When the service hands a waiting message to the agent: after its answer, or at the next pause within it. */
export type Delivery = 'turn_end' | 'next_boundary'

const ITEMS = '/ai/conversations/{conversation_id}/inbox'
const ITEM = `${ITEMS}/{injection_id}`
/**
 * The spread leaves `w` out altogether when it isn't given, instead of setting it to undefined.
 */
const operation = (name: string, m: string, p: string, o: string, w?: string): BackendOperation => ({
  n: `chat.conversations_${name}`,
  m,
  p,
  d: 'agents',
  a: 'guest',
  o,
  ...(w && { w }),
})

export const INBOX_OPERATIONS = {
  list: operation('list_inbox_items_get', 'GET', ITEMS, 'optional'),
  enqueue: operation('enqueue_inbox_item_post', 'POST', ITEMS, 'required', 'b'),
  edit: operation('edit_inbox_item_patch', 'PATCH', ITEM, 'required', 'b'),
  cancel: operation('cancel_inbox_item_delete', 'DELETE', ITEM, 'required'),
}

/** A message that waits with the service. */
export interface InboxLine {
  readonly id: string
  readonly kind: string
  readonly content: { readonly text: string }
  readonly status: string
  readonly source: string
  readonly delivery: Delivery
  readonly is_visible_to_user: boolean
  readonly created_at: string
  /**
   * The line's place in one answer, not a number that the service sent, so it says nothing across
   * two reads.
   */
  readonly enqueued_seq: number
  readonly metadata: unknown
}

/**
 * Defaults lean towards showing a line: a missing source becomes 'user', and only an explicit
 * false hides it. An unknown delivery becomes 'next_boundary'.
 */
export function readInboxLines(answer: unknown): InboxLine[] {
  // Entries that aren't records go before the numbering, so a line, null and a line get 0 and 1.
  return (Array.isArray(answer) ? answer : []).filter(isRecord).map((item, at) => ({
    id: textFieldOf(item, 'injection_id'),
    kind: textFieldOf(item, 'kind'),
    content: { text: textFieldOf(item, 'text') },
    status: textFieldOf(item, 'status'),
    source: textFieldOf(item, 'source') || 'user',
    delivery: item.delivery === 'turn_end' ? 'turn_end' : 'next_boundary',
    is_visible_to_user: item.is_visible_to_user !== false,
    created_at: stringOrEmpty(item.queued_at),
    enqueued_seq: at,
    metadata: item.metadata ?? null,
  }))
}

/** The person's own words that the agent has not been handed yet, in their order. */
export function waitingLines(lines: readonly InboxLine[]): InboxLine[] {
  // A message whose metadata names a kind is left out, even if it is otherwise a visible one from
  // the user.
  return lines
    .filter(
      ({ status, kind, source, is_visible_to_user: isVisible, metadata }) =>
        status === 'pending' &&
        kind === 'user_message' &&
        source === 'user' &&
        isVisible &&
        typeof fieldOf(metadata, 'kind') !== 'string',
    )
    .toSorted((one, other) => {
      // Places 2 and 5 give -3 and settle it; equal places give 0, and then the times are compared
      // as text.
      const bySeq = one.enqueued_seq - other.enqueued_seq
      return bySeq || (one.created_at < other.created_at ? -1 : one.created_at > other.created_at ? 1 : 0)
    })
}
