import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import {
  DeferredDropdownMenu,
  DeferredDropdownMenuContent,
  DeferredDropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu/deferred'
import { SuspenseLoader } from '@quendal/design-system/loaders'
import { DownloadGlyph } from '@quendal/icons/glyphs'
import { clientLazy } from '@quendal/kit/lazy'
import { type AiEnvelope, aiEnvelopeText } from '@quendal/rich-content/copy/ai-envelope'
import { CopyMenuButton } from '@quendal/rich-content/copy/copy-menu-button'
import { Suspense } from 'react'
import type { PrepareBlock } from '../markdown/print-form'
import type { ExportRowsProps } from './export-rows'
import type { Drawing } from './with-pictures'

const ExportRows = clientLazy(async () => {
  const [{ loadArtifactsInWords }, { ExportRows }] = await Promise.all([
    import('@quendal/rich-content/artifacts/in-words'),
    import('./export-rows'),
  ])
  const inWords = await loadArtifactsInWords()
  return (props: Omit<ExportRowsProps, 'inWords'>) => <ExportRows {...props} inWords={inWords} />
})

export interface CopyButtonsProps {
  /** What is copied, in words. */
  readonly label?: string
  /** The text, or what gives it when somebody wants it. */
  readonly human: string | (() => string)
  /** The data that the text tells of, for a JSON file. */
  readonly json?: () => unknown
  /** The copy for a model, where it is more than the text. */
  readonly agent?: () => AiEnvelope
  readonly contentFlavor?: 'markdown' | 'text'
  /** Files and paper show nothing of what a model has thought aloud. */
  readonly stripThinking?: boolean
  readonly size?: 'xs' | 'sm'
  readonly className?: string
  /** Draws for paper what the text holds beside words, such as a chart. */
  readonly renderBlock?: PrepareBlock
  /** Makes pictures of such drawings, for the files. */
  readonly toPng?: Drawing['toPng']
}

/** Copies a text, prints it, and saves it as a file. */
export function CopyButtons({
  label = 'content',
  human,
  json,
  agent,
  contentFlavor = 'markdown',
  stripThinking = false,
  size = 'sm',
  className,
  renderBlock = () => undefined,
  toPng,
}: CopyButtonsProps) {
  const read = () => ({
    text: typeof human === 'function' ? human() : human,
    isMarkdown: contentFlavor === 'markdown',
    stripThinking,
    json,
  })
  const name = `Export ${label.toLowerCase()}`
  return (
    <span className={cn('inline-flex items-center gap-0.5', className)}>
      <CopyMenuButton
        content={human}
        label={label.toLowerCase()}
        size={size}
        {...(agent && { copyForAi: async () => aiEnvelopeText(agent()) })}
      />
      <DeferredDropdownMenu>
        <DeferredDropdownMenuTrigger asChild>
          <Button
            variant="quiet"
            size={size}
            placement={size === 'xs' ? 'toolbar' : undefined}
            icon={<DownloadGlyph />}
            aria-label={name}
            title={name}
          />
        </DeferredDropdownMenuTrigger>
        <DeferredDropdownMenuContent align="end" aria-label={name}>
          <Suspense fallback={<SuspenseLoader />}>
            <ExportRows read={read} label={label} renderBlock={renderBlock} toPng={toPng} />
          </Suspense>
        </DeferredDropdownMenuContent>
      </DeferredDropdownMenu>
    </span>
  )
}
