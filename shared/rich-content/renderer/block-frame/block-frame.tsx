import { type ReactNode, useRef } from 'react'
import { MarkdownErrorBoundary } from '../../blocks/failures/markdown-error-boundary'
import { HELD_PLACE, useStagedReveal } from '../../blocks/staged-reveal'
import { type BlockPlaceInMessage, contextAttributes } from './context-attributes'
import { FailedBlock } from './failed-block'

interface BlockFrameProps extends BlockPlaceInMessage {
  isStreamActive?: boolean
  children: ReactNode
}

/** Prose is there at once; what is drawn in a shape of its own appears in turn. */
const UNSTAGED_TYPES = ['text', 'reasoning', 'thinking']

/** Around the view of one block: it waits for its turn, and when it throws, the message around it stays. */
export function BlockFrame({ isStreamActive, children, ...place }: BlockFrameProps) {
  const { block } = place
  const held = useRef<HTMLDivElement>(null)
  const isStaged = !UNSTAGED_TYPES.includes(block.type) && !isStreamActive && !block.isStreamingBlock
  const isRevealed = useStagedReveal(isStaged, held)

  return (
    <div {...contextAttributes(place)} className="contents">
      {isRevealed ? (
        <MarkdownErrorBoundary
          boundary="SafeBlockRenderer"
          resetKey={`${isStreamActive ? 'live' : 'done'}:${block.isStreamingBlock}:${block.content}`}
          fallback={<FailedBlock block={block} isStreamActive={isStreamActive} />}
        >
          {children}
        </MarkdownErrorBoundary>
      ) : (
        <div ref={held} aria-busy="true" data-block-staged="" className={HELD_PLACE} />
      )}
    </div>
  )
}
