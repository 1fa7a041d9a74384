/*
 * Draws a piece of Markdown as prose, and shows its plain characters while the host's parts are
 * still loading. The content passes a gate first, which either has it drawn as a kind or lets the
 * body here draw it. The body prepares the text, reports delimiters that break the rules, and
 * hands the result to the Markdown core. Tables get the original content and the state of the
 * stream through a context, and copy controls join once the text has arrived.
 */
import { codeWrapJsonSpans } from '@quendal/content-ir/text-surfaces/code-wrap'
import { liftKindJsonSpans } from '@quendal/content-ir/text-surfaces/lift-spans'
import { useExplicitKindSource } from '@quendal/rich-content/contexts'
import { type ImagePolicy, withImagePolicy } from '@quendal/rich-content/contexts/image-policy'
import { guardMarkdownDelimiters } from '@quendal/rich-content/delimiter-guard'
import { type PointerEvent, useMemo, useState } from 'react'
import { useDelimiterReport } from '../delimiter-report'
import { MarkdownCore, RichContentHostSuspense } from '../markdown-core'
import { PROSE_BLOCK_ELEMENTS } from '../prose/block-elements'
import { proseWrapperClass } from '../prose/wrapper'
import { normalizeArrivingProse, normalizeProseMarkdown } from '../prose-normaliser/normalize-prose-markdown'
import { textDirection } from '../prose-normaliser/text-direction'
import { CopyCorner } from './copy-corner'
import { KindTextGate } from './kind-text-gate'
import { SourceTable, SourceTableContext, type TableRenderDiagnostic } from './source-table'

const NAME = 'BasicMarkdownContent'
/**
 * Made once, so that the core gets the same object at each drawing.
 */
const COMPONENTS = { ...PROSE_BLOCK_ELEMENTS, table: SourceTable }

interface BasicMarkdownContentProps {
  content: string
  /**
   * While this is set, the text is normalised as an unfinished one and offers no copy controls.
   */
  isStreamActive?: boolean
  /** For reports. */
  messageId?: string
  /**
   * The gate needs it as well, since a stream that draws the content as a kind has copy controls
   * of its own to hide.
   */
  showCopyButton?: boolean
  tableRenderDiagnostic?: TableRenderDiagnostic
  imagePolicy?: ImagePolicy | 'inherit'
  /** Values of kinds show as they are written. */
  showSource?: boolean
}

/** A piece of markdown as prose, as the text blocks of answers are drawn. */
export function BasicMarkdownContent(props: BasicMarkdownContentProps) {
  const { content, isStreamActive, imagePolicy, showSource, showCopyButton = true } = props
  return (
    <RichContentHostSuspense
      fallback={
        <div data-rich-content-host-loading="" className="whitespace-pre-wrap">
          {content}
        </div>
      }
    >
      <KindTextGate
        component={NAME}
        content={content}
        isStreamActive={isStreamActive}
        imagePolicy={imagePolicy}
        showSource={showSource}
        showCopyButton={showCopyButton}
      >
        {withImagePolicy(imagePolicy, <Body {...props} showCopyButton={showCopyButton} />)}
      </KindTextGate>
    </RichContentHostSuspense>
  )
}

function Body({
  content,
  isStreamActive = false,
  messageId,
  showCopyButton,
  tableRenderDiagnostic: diagnostic,
  showSource,
}: BasicMarkdownContentProps) {
  const isSource = useExplicitKindSource() || showSource === true
  const direction = useMemo(() => textDirection(content), [content])
  // Values of kinds are lifted and wrapped as code before the prose is normalised, so that the
  // later steps meet them as code. Where the source is wanted, both steps are left out. The guard
  // comes last and judges the text that is really drawn.
  const { text, violations } = useMemo(() => {
    const readable = isSource ? content : codeWrapJsonSpans(liftKindJsonSpans(content))
    return guardMarkdownDelimiters((isStreamActive ? normalizeArrivingProse : normalizeProseMarkdown)(readable))
  }, [content, isSource, isStreamActive])
  useDelimiterReport(violations, { renderPath: NAME, isStreamActive, messageId })

  // Hovering draws this component again. A new object each time would also redraw whatever reads
  // the context.
  const surroundings = useMemo(() => ({ isStreamActive, content, diagnostic }), [isStreamActive, content, diagnostic])
  const [isHovered, setIsHovered] = useState(false)
  const hover = !isStreamActive && {
    onPointerEnter: (_: PointerEvent) => setIsHovered(true),
    onPointerLeave: (_: PointerEvent) => setIsHovered(false),
  }
  return (
    <div dir={direction} className={proseWrapperClass(direction)} {...hover}>
      <SourceTableContext value={surroundings}>
        <MarkdownCore preset="chat" components={COMPONENTS} streaming={isStreamActive}>
          {text}
        </MarkdownCore>
      </SourceTableContext>
      {!isStreamActive && showCopyButton && <CopyCorner content={content} isHovered={isHovered} />}
    </div>
  )
}

export default BasicMarkdownContent
