import { useInDirectiveFence } from '@quendal/content-ir/directives/fence'
import { MOTION_PULSE } from '@quendal/design-system/layers/motion'
import { SKELETON_FILL } from '@quendal/design-system/loaders/skeleton-tone'
import { browserOnlyLoader, loadWithRecovery } from '@quendal/kit/chunk-loading'
import { clientLazy } from '@quendal/kit/lazy'
import { useIsStreaming } from '@quendal/rich-content/contexts/message-state'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { repairStreamingMarkdown } from '@quendal/rich-content/streaming-repair/repair-streaming-markdown'
import { RichContentHostSuspense } from '../host/host-suspense'
import { ArrivingTextContext } from './arriving-text'
import { loadMathEngineWithFonts, sourceMayHaveMath } from './late-engines/math/math-engine'
import type { MarkdownCoreImplProps } from './markdown-core-impl'
import { proseBeforeOpenIsland } from './prose-before-open-island'

export { proseBeforeOpenIsland, RichContentHostSuspense, sourceMayHaveMath }

/** Takes the place of a line until the text can be drawn. */
export function MarkdownLoadingPlaceholder({ error }: { error?: unknown }) {
  if (error) return null
  return (
    <span
      aria-hidden
      data-markdown-loading=""
      className={`inline-block h-[1lh] w-2/3 rounded-sm align-middle ${SKELETON_FILL} ${MOTION_PULSE}`}
    />
  )
}

const loadImpl =
  typeof window === 'undefined'
    ? browserOnlyLoader('./MarkdownCoreImpl')
    : () => loadWithRecovery(() => import('./markdown-core-impl'))

const MarkdownCoreImpl = clientLazy<MarkdownCoreImplProps>(loadImpl, { loading: MarkdownLoadingPlaceholder })

/** For whoever knows that a text is coming. It rejects when something can't be loaded. */
export async function preloadMarkdownCore({ math = false }: { math?: boolean } = {}): Promise<void> {
  await Promise.all([MarkdownCoreImpl.preload(), math && loadMathEngineWithFonts()])
}

export const isMarkdownCoreLoaded = (): boolean => MarkdownCoreImpl.isLoaded()

export interface MarkdownCoreProps extends MarkdownCoreImplProps {
  /** Unless given, what the message around says. */
  streaming?: boolean
  /** Draws at once, whether the host has loaded or not. */
  withoutHost?: boolean
}

/** Draws a text written in markdown. Every surface of rich content does it through this. */
export function MarkdownCore({ children, streaming, withoutHost, ...drawing }: MarkdownCoreProps) {
  const isMessageStreaming = useIsStreaming()
  const isInDirective = useInDirectiveFence()
  const isUnified = useUnifiedBlocks()
  const isStreaming = streaming ?? isMessageStreaming
  const body = (
    <ArrivingTextContext value={isStreaming}>
      <MarkdownCoreImpl {...drawing}>{isStreaming ? repairStreamingMarkdown(children) : children}</MarkdownCoreImpl>
    </ArrivingTextContext>
  )
  if (withoutHost) return body

  const mayEndInIsland = isUnified && (isStreaming || (streaming === undefined && isInDirective))
  return (
    <RichContentHostSuspense
      fallback={
        <span data-rich-content-host-loading="" className="whitespace-pre-wrap">
          {mayEndInIsland ? proseBeforeOpenIsland(children) : children}
        </span>
      }
    >
      {body}
    </RichContentHostSuspense>
  )
}

export default MarkdownCore
