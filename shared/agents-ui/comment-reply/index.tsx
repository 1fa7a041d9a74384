import { useDirectiveFence } from '@quendal/content-ir/directives'
import { useIsStreaming } from '@quendal/rich-content/contexts'
import type { DirectiveRenderer } from '../directives/renderers'
import { CommentReplyItem } from './comment-reply-item'
import { replyItemsOf } from './reply-items'

export const CommentReplyRenderer: DirectiveRenderer = ({ directive }) => {
  const fence = useDirectiveFence()
  const isStreaming = useIsStreaming() || fence.streaming
  const replies = replyItemsOf(directive.items)
  if (replies.length === 0) return null
  return (
    <div className="flex min-w-0 flex-col gap-3">
      {replies.map(({ to, body }, index) => (
        <CommentReplyItem
          // biome-ignore lint/suspicious/noArrayIndexKey: the items of one directive never change places.
          key={index}
          handle={to}
          body={body}
          conversationId={fence.conversationId}
          streaming={isStreaming}
        />
      ))}
    </div>
  )
}
