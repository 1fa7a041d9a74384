import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'

/** Where a reply to a comment went. */
export interface ThreadLink {
  readonly entity: string
  readonly id: string
  readonly rootId: string
  readonly replyId: string | null
  readonly handle: string | null
}

/** The link in a receipt's `thread`; null when it names no thread. */
export function readThreadLink(thread: unknown): ThreadLink | null {
  if (!isRecord(thread)) return null
  const [entity, id, rootId] = [thread.entity_type, thread.entity_id, thread.root_id].map(stringOrEmpty)
  if (!entity || !id || !rootId) return null
  return {
    entity,
    id,
    rootId,
    replyId: stringOrEmpty(thread.reply_id) || null,
    handle: stringOrEmpty(thread.handle) || null,
  }
}
