import { SuspenseLoader } from '@quendal/design-system/loaders'
import { clientLazy } from '@quendal/kit/lazy'
import { loadBlockRenderer, loadedBlockRenderer } from '@quendal/rich-content/renderer/load-block-renderer'
import { memo, useState } from 'react'
import { BlockSource } from '../../blocks/plain-faces'
import { StagedTurnHold } from '../../blocks/staged-reveal'
import type { BlockRendererProps } from '../../host/block'
import { BlockFrame } from './block-frame'

interface SafeBlockRendererProps extends BlockRendererProps {
  /** Marks what the platform says of its progress, which isn't part of the answer. */
  progressNote?: boolean
}

const LoadingRenderer = () => (
  <div className="my-1 rounded-md bg-fill-quaternary px-3 py-2 text-callout">
    <StagedTurnHold />
    <SuspenseLoader centered={false} message="Loading content…" />
  </div>
)

const LateBlockRenderer = clientLazy(loadBlockRenderer, { loading: LoadingRenderer, missing: BlockSource })

/** One block of a message, in its frame. */
export const SafeBlockRenderer = memo(function SafeBlockRenderer({ progressNote, ...props }: SafeBlockRendererProps) {
  const { block, index, isStreamActive } = props
  // Chosen once for each mount. If the component changed when loading finished, React would
  // unmount the view and drop its state.
  const [{ Renderer }] = useState(() => ({ Renderer: loadedBlockRenderer() ?? LateBlockRenderer }))
  return (
    <BlockFrame {...{ block, index, isStreamActive, progressNote }}>
      <Renderer {...props} />
    </BlockFrame>
  )
})
