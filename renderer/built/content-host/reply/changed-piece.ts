import { blockStateHash, useStoredBlockState } from '@quendal/rich-content/blocks/state'
import { useEffect } from 'react'
import type { ReplyPiece } from './split-reply'

interface ChangedPieceOptions {
  piece: ReplyPiece
  /** The piece's place in the answer. */
  index: number
  messageId?: string
  /** Nothing of it is kept before it is finished. */
  isFinished: boolean
  /** Told what the piece says now, when somebody has changed it. */
  onChange(piece: ReplyPiece, content: string): void
}

interface Change {
  readonly content?: string
}

const UNCHANGED: Change = {}

/**
 * What a person has made of a piece of an answer. Nobody can rewrite what an agent has said, so their changes are kept
 * beside the message, for them.
 */
export function useChangedPiece({ piece, index, messageId = '', isFinished, onChange }: ChangedPieceOptions) {
  const { content: written = '' } = piece.block
  const { state, update } = useStoredBlockState({
    kind: 'changed_block',
    blockKey: isFinished ? `changed:${index}:${blockStateHash(piece.written ?? written)}` : 'arriving',
    initial: UNCHANGED,
    messageId: isFinished ? messageId : '',
  })
  const changed = isFinished ? state.content : undefined
  useEffect(() => {
    if (changed !== undefined) onChange(piece, changed)
  }, [piece, changed, onChange])
  return {
    written,
    content: changed ?? written,
    /** Somebody has changed it, if only to what it said at first. */
    isChanged: changed !== undefined,
    /** `rewrite` gets the newest content, which may not have been drawn yet. */
    change(rewrite: (content: string) => string): void {
      update(({ content = written }) => ({ content: rewrite(content) }))
    },
  }
}
