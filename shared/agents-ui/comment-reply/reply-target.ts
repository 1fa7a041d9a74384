import type { ActionReceipt } from '../host/action-ledger'
import type { Remark } from '../host/bindings'
import { readThreadLink, type ThreadLink } from '../receipts/thread-link'

/** The record that holds the comment which a reply answers. */
interface ReplyTarget {
  readonly entity: string
  readonly id: string
  readonly title: string
}

/** Where the conversation's ledger says that the reply to a comment went. */
export function threadLinkOf(receipts: readonly ActionReceipt[], handle: string): ThreadLink | null {
  for (const { directive, thread } of receipts) {
    const link = directive.endsWith('comment_reply') ? readThreadLink(thread) : null
    if (link?.handle === handle) return link
  }
  return null
}

export function replyTargetOf(remark: Remark | null | undefined, link: ThreadLink | null): ReplyTarget | null {
  if (remark?.messageId) return { entity: 'message', id: remark.messageId, title: 'Chat answer' }
  if (remark?.record) {
    const { token, id, title } = remark.record
    return { entity: token, id, title: title || 'Comments' }
  }
  return link && { entity: link.entity, id: link.id, title: 'Chat answer' }
}
