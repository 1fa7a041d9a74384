import { textFieldOf } from '@quendal/kit/unknown-value'
import { SafeBlockRenderer } from '@quendal/rich-content/renderer/block-frame/safe-block-renderer'
import { memo } from 'react'
import { useChangedPiece } from './changed-piece'
import { mergedLines } from './merged-lines'
import type { ReplyPiece } from './split-reply'

interface ReplyBlockProps {
  piece: ReplyPiece
  index: number
  conversationId?: string
  messageId?: string
  onChange(piece: ReplyPiece, content: string): void
}

/** Tells the view that the block may be changed. The changes themselves arrive through `replaceBlockContent`. */
const isEditable = () => {}

/** One block of an answer, such as a chart, a table or a diagram, in which a person can make changes. */
export const ReplyBlock = memo(function ReplyBlock({ piece, index, onChange, ...place }: ReplyBlockProps) {
  const { block } = piece
  const { isStreamingBlock: isArriving } = block
  const { messageId } = place
  const { content, isChanged, change } = useChangedPiece({ piece, index, messageId, onChange, isFinished: !isArriving })
  const title = textFieldOf(block.metadata, 'artifactTitle').trim()
  const drawn = (
    <SafeBlockRenderer
      {...place}
      index={index}
      block={isChanged ? { ...block, content, metadata: { ...block.metadata, isRewritten: true } } : block}
      isStreamActive={isArriving}
      onContentChange={isArriving || block.type === 'orvek' ? undefined : isEditable}
      replaceBlockContent={(before, next) =>
        // In a table each line is a row. What is written in lines that belong together can't be merged by them.
        change((now) => (block.type === 'table' ? mergedLines(before, next, now) : next))
      }
    />
  )
  // What an element is called stands in its tag, and its view shows only what stands in its text.
  return title === '' || content.includes(title) ? (
    drawn
  ) : (
    <div className="min-w-0">
      <p dir="auto" className="wrap-anywhere font-semibold">
        {title}
      </p>
      {drawn}
    </div>
  )
})
