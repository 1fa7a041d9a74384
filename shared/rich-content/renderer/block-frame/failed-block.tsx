/*
 * Draws what is left of a block after its view threw. FailedBlock reads the text once, and
 * BestFace picks the first face that fits: a placeholder for a kind still arriving, the failure
 * card, the structured value, or the text as code. A boundary of its own stands around that
 * choice, so a second throw ends in plain text.
 */
import { StructuredValueView } from '@quendal/rich-content/blocks/app-bindings/values'
import { LazyCodeBlock } from '@quendal/rich-content/code/lazy-code-block'
import { loadingPlaceholderForSlug, resolveLoadingSlugForKind } from '@quendal/rich-content/kinds/loading'
import { useKindVersion } from '@quendal/rich-content/kinds/registries/use-kind-version'
import { Suspense } from 'react'
import { LazyBlockFailure, useUnifiedFailurePath } from '../../blocks/failures'
import { MarkdownErrorBoundary } from '../../blocks/failures/markdown-error-boundary'
import type { Block } from '../../host/block'
import { type FailedSource, readFailedSource } from './failed-source'

const CODE_FONT_SIZE = 14

/**
 * Serves as the last fallback, as the face of an empty text and as what stands there while the
 * code block loads.
 */
const PlainBlock = ({ code }: { code: string }) => (
  <pre className="my-3 overflow-x-auto whitespace-pre-wrap rounded-lg border border-border bg-fill-quaternary px-3 py-2 font-mono text-code [overflow-wrap:anywhere]">
    {code || '[empty block]'}
  </pre>
)

interface FailedBlockProps {
  block: Block
  isStreamActive?: boolean
}

function BestFace({ block, isStreamActive, source }: FailedBlockProps & { source: FailedSource }) {
  const { code, language, live, arrivingKind } = source
  // Both hooks run before the first return, because React needs the same hooks on each render
  // while the arriving kind may come and go.
  const showsCard = useUnifiedFailurePath()
  // The kind's own placeholder may be known a moment later.
  useKindVersion(arrivingKind)
  // Compared with undefined, as an empty string also means that a value is arriving: its kind just
  // can't be read yet.
  if (arrivingKind !== undefined) {
    const Placeholder = loadingPlaceholderForSlug(resolveLoadingSlugForKind(arrivingKind).slug)
    return <Placeholder />
  }
  if (showsCard) {
    return (
      <LazyBlockFailure
        reason="render_throw"
        blockType={String(block.type)}
        kind={live?.kind}
        source={live ? live.value : code}
        detail="the block's view threw"
      />
    )
  }
  if (live) {
    return (
      <Suspense>
        <div className="my-3">
          <StructuredValueView {...live} note="its view hit an error" />
        </div>
      </Suspense>
    )
  }
  // A code block would have nothing to say of it.
  if (code === '') return <PlainBlock code={code} />
  return (
    <Suspense fallback={<PlainBlock code={code} />}>
      <LazyCodeBlock
        code={code}
        language={language || 'text'}
        fontSize={CODE_FONT_SIZE}
        className="my-3"
        isStreamActive={isStreamActive}
      />
    </Suspense>
  )
}

/** Stands in the place of a block whose view has thrown, with the best that the block's text allows. */
export function FailedBlock({ block, isStreamActive }: FailedBlockProps) {
  // Read out here because the boundary's fallback needs the code as well as the face inside it.
  const source = readFailedSource(block, isStreamActive)
  return (
    <MarkdownErrorBoundary boundary="FailedBlock" fallback={<PlainBlock code={source.code} />}>
      <BestFace block={block} isStreamActive={isStreamActive} source={source} />
    </MarkdownErrorBoundary>
  )
}
