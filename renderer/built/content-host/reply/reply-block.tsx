import { textFieldOf } from '@quendal/kit/unknown-value'
import { MarkedTextContext } from '@quendal/rich-content/blocks/claims/marked-text'
import { SafeBlockRenderer } from '@quendal/rich-content/renderer/block-frame/safe-block-renderer'
import { memo, useCallback } from 'react'
import { useChangedPiece } from './changed-piece'
import { mergedLines } from './merged-lines'
import type { ReplyPiece } from './split-reply'

interface ReplyBlockProps {
  piece: ReplyPiece
  index: number
  /** How many blocks of the same content stand before it, each with a state of its own. */
  twin: number
  conversationId?: string
  messageId?: string
  onChange(piece: ReplyPiece, content: string): void
  /** Told what the piece says as a person has left it in its view. */
  onMarked(index: number, written: string, now: string): void
}

/** What an element is called stands in its tag, and its view shows only what stands in its text. */
export function titleAbove({ metadata }: ReplyPiece['block'], content: string): string {
  const title = textFieldOf(metadata, 'artifactTitle').trim()
  return content.includes(title) ? '' : title
}

/** Tells the view that the block may be changed. The changes themselves arrive through `replaceBlockContent`. */
const isEditable = () => {}

/** One block of an answer, such as a chart, a table or a diagram, in which a person can make changes. */
export const ReplyBlock = memo(function ReplyBlock(props: ReplyBlockProps) {
  const { piece, index, twin, onChange, onMarked, ...place } = props
  const { block } = piece
  const { isStreamingBlock: isArriving } = block
  const { messageId } = place
  const { content, isChanged, change } = useChangedPiece({ piece, index, messageId, onChange, isFinished: !isArriving })
  const marks = { ...(isChanged && { isRewritten: true }), ...(twin > 0 && { twin }) }
  const shown = isChanged || twin > 0 ? { ...block, content, metadata: { ...block.metadata, ...marks } } : block
  const tellMarked = useCallback((written: string, now: string) => onMarked(index, written, now), [index, onMarked])
  const title = titleAbove(block, content)
  const drawn = (
    <MarkedTextContext value={tellMarked}>
      <SafeBlockRenderer
        {...place}
        index={index}
        block={shown}
        isStreamActive={isArriving}
        onContentChange={isArriving || block.type === 'orvek' ? undefined : isEditable}
        replaceBlockContent={(before, next) =>
          // In a table each line is a row. What is written in lines that belong together can't be merged by them.
          change((now) => (block.type === 'table' ? mergedLines(before, next, now) : next))
        }
      />
    </MarkedTextContext>
  )
  return title === '' ? (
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
