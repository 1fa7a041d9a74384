import { ErrorActions } from '@quendal/design-system/errors'
import { Spinner } from '@quendal/design-system/spinner'
import { ReplyGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { useOpenCommentThread } from '@quendal/rich-content/blocks/app-bindings/receipts'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import { useEffect } from 'react'
import { rereadAnnotations } from '../annotations/record-annotations'
import { useRemarkByHandle } from '../host/bindings'
import { useConversationReceipts } from '../host/conversation-ledgers'
import { PostedReplyView } from './posted-reply'
import { replyTargetOf, threadLinkOf } from './reply-target'
import { useReplyLedgerCheck } from './use-reply-ledger-check'

interface CommentReplyItemProps {
  handle: string
  body: string
  conversationId: string | null
  streaming: boolean
}

const LINE = 'flex min-w-0 items-center gap-1.5 text-callout'

function FailureLine({ handle, message, state }: { handle: string; message: string; state: 'failed' | 'unchecked' }) {
  return (
    <div role="status" className={LINE} data-error-box="" data-comment-reply={handle} data-comment-reply-state={state}>
      <TriangleAlertGlyph className="size-3.5 shrink-0 text-warning-ink" />
      <span className="min-w-0">{message}</span>
      <ErrorActions origin="agents-ui/CommentReply" message={message} />
    </div>
  )
}

export function CommentReplyItem({ handle, body, conversationId, streaming }: CommentReplyItemProps) {
  // Nothing has been posted yet, so there is nothing to read.
  const { receipts, loaded, refresh } = useConversationReceipts(streaming ? null : conversationId)
  const remark = useRemarkByHandle(conversationId, handle)
  const openThread = useOpenCommentThread()
  const link = threadLinkOf(receipts, handle)
  const target = streaming ? null : replyTargetOf(remark, link)
  const check = useReplyLedgerCheck({
    waiting: !streaming && conversationId !== null && loaded && link === null,
    refresh,
  })
  const { entity, id } = target ?? {}
  const replyId = link?.replyId ?? null
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new reply is a reason to read the thread again.
  useEffect(() => {
    if (entity && id) rereadAnnotations({ token: entity, id })
  }, [entity, id, replyId])

  if (streaming) {
    return (
      <div role="status" className={`${LINE} text-muted-foreground`} data-comment-reply={handle}>
        <Spinner size="compact" />
        Replying to the comment…
      </div>
    )
  }
  if (remark?.messageId && !link && check !== 'pending') {
    return check === 'unread' ? (
      <FailureLine handle={handle} state="unchecked" message="Couldn't check whether the reply was saved" />
    ) : (
      <FailureLine handle={handle} state="failed" message="Couldn't post the reply: it was not saved" />
    )
  }
  if (!target) {
    return (
      <div className="flex min-w-0 flex-col gap-1" data-comment-reply={handle}>
        <span className={`${LINE} text-muted-foreground`}>
          <ReplyGlyph className="size-3.5 shrink-0" />
          Reply in thread
        </span>
        {body.trim() && <RichContent level="standard" source={body} />}
      </div>
    )
  }

  const rootId = link?.rootId ?? remark?.commentId ?? null
  const open =
    openThread &&
    (() => {
      rereadAnnotations({ token: target.entity, id: target.id })
      openThread({
        ...target,
        rootId: rootId ?? '',
        replyId,
        handle,
        focus: replyId ?? remark?.commentId ?? link?.rootId ?? null,
        conversationId: target.entity === 'message' ? conversationId : null,
      })
    })
  return (
    <PostedReplyView
      {...{ handle, rootId, replyId }}
      replyBody={body}
      entity={target.entity}
      id={target.id}
      fallbackComment={remark?.body}
      {...(open && { onOpen: open })}
    />
  )
}
