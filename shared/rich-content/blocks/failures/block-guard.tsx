import { messageOf } from '@quendal/kit/message-of'
import { wholeStart } from '@quendal/kit/whole-characters'
import { type ReactNode, useMemo, useState } from 'react'
import { useUnifiedFailurePath } from './failure-path'
import { type BlockPlace, GuardedBlockContext, useGuardedBlock } from './guarded-block'
import { LazyBlockFailure } from './lazy-block-failure'
import { MarkdownErrorBoundary } from './markdown-error-boundary'

const LONGEST_MESSAGE = 200

interface BlockGuardProps extends BlockPlace {
  /** A new value draws a failed block again. */
  resetKey?: unknown
  children?: ReactNode
}

function Guard({ resetKey, children, ...place }: BlockGuardProps) {
  const { blockType, kind, source, conversationId, messageId, blockIndex } = place
  const [attempt, setAttempt] = useState(0)
  const guarded = useMemo(() => {
    const retry = () => setAttempt((last) => last + 1)
    return { blockType, kind, source, conversationId, messageId, blockIndex, retry }
  }, [blockType, kind, source, conversationId, messageId, blockIndex])
  const { retry, ...failed } = guarded
  return (
    <GuardedBlockContext value={guarded}>
      <MarkdownErrorBoundary
        key={attempt}
        boundary="BlockGuard"
        resetKey={resetKey}
        fallback={(error) => (
          <LazyBlockFailure
            {...failed}
            reason="render_throw"
            onRetry={retry}
            detail={`the view threw: ${wholeStart(messageOf(error), LONGEST_MESSAGE)}`}
          />
        )}
      >
        {children}
      </MarkdownErrorBoundary>
    </GuardedBlockContext>
  )
}

/** Keeps a block that throws from harming what stands around it. Of several guards around one block the outermost counts. */
export function BlockGuard(props: BlockGuardProps) {
  const isGuarded = useGuardedBlock() !== null
  return useUnifiedFailurePath() && !isGuarded ? <Guard {...props} /> : props.children
}

export default BlockGuard
