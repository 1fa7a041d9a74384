import { blockStateHash, useStoredBlockState } from '@quendal/rich-content/blocks/state'
import { SafeBlockRenderer } from '@quendal/rich-content/renderer/block-frame/safe-block-renderer'
import { memo, useEffect } from 'react'
import type { ReplyPiece } from './split-reply'

interface ReplyBlockProps {
  piece: ReplyPiece
  /** The piece's place in the answer. */
  index: number
  conversationId?: string
  messageId?: string
  /** Told what the block says now, when somebody has changed it. */
  onChange(piece: ReplyPiece, content: string): void
}

interface Change {
  readonly content?: string
}

const UNCHANGED: Change = {}
/** Tells the view that the block may be changed. The changes themselves arrive through `replaceBlockContent`. */
const isEditable = () => {}

/**
 * One block of an answer. Nobody can rewrite what an agent has said, so the changes that a person makes in a chart, a table
 * or a diagram are kept beside the message, for that person.
 */
export const ReplyBlock = memo(function ReplyBlock({ piece, index, onChange, ...place }: ReplyBlockProps) {
  const { block } = piece
  const { content: written = '', isStreamingBlock: isArriving } = block
  const { state, set } = useStoredBlockState({
    kind: 'changed_block',
    blockKey: isArriving ? 'arriving' : `changed:${index}:${blockStateHash(written)}`,
    initial: UNCHANGED,
    messageId: isArriving ? '' : (place.messageId ?? ''),
  })
  const content = isArriving ? written : (state.content ?? written)
  useEffect(() => {
    if (content !== written) onChange(piece, content)
  }, [piece, content, written, onChange])
  return (
    <SafeBlockRenderer
      {...place}
      index={index}
      block={content === written ? block : { ...block, content }}
      isStreamActive={isArriving}
      onContentChange={isArriving || block.type === 'orvek' ? undefined : isEditable}
      replaceBlockContent={(_, next) => {
        set({ content: next })
        onChange(piece, next)
      }}
    />
  )
})
