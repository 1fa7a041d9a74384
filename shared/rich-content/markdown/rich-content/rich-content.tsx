import { useInDirectiveFence } from '@quendal/content-ir/directives/fence'
import { cn } from '@quendal/design-system/cn'
import type { MarkdownStreamProps } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { MarkdownCoreFace, MarkdownStream } from '@quendal/rich-content/blocks/app-bindings/markdown'
import { ThemeModeScope } from '@quendal/rich-content/blocks/app-bindings/theme'
import { MarkdownErrorBoundary } from '@quendal/rich-content/blocks/failures/markdown-error-boundary'
import { isPlainTitleText } from '@quendal/rich-content/blocks/header/plain-title'
import { CodeHeaderProvider, CodeThemeProvider } from '@quendal/rich-content/code/code-options'
import { TrustedImagesProvider } from '@quendal/rich-content/contexts/image-policy'
import { SyntaxOptionsProvider } from '@quendal/rich-content/contexts/syntax-options'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { useHostCapability } from '@quendal/rich-content/store'
import type { ReactNode } from 'react'
import { proseBeforeOpenIsland, RichContentHostSuspense } from '../markdown-core'
import { HeadingAnchorsProvider } from '../prose/links/prose-anchor'
import { CompactLook, ReadingLook } from './looks'
import { RichContentInline, type RichContentInlineProps } from './rich-content-inline'

type OfInline = Pick<RichContentInlineProps, 'source' | 'className' | 'links' | 'imagePolicy' | 'gfmCell'>
type OfStream = Omit<MarkdownStreamProps, 'content' | 'isStreamActive'>

export interface RichContentProps extends OfInline, OfStream {
  /** `inline` stands in a line, `standard` is a body of prose, `full` an answer with its blocks. */
  level: 'inline' | 'standard' | 'full'
  /** The source still grows. Left out, the surroundings decide. */
  isStreaming?: boolean
  /** False leaves out the links of headings to themselves. */
  headingAnchors?: boolean
  /** "reading" sets an answer as a long text. */
  variant?: 'default' | 'reading'
  /** "compact" is for narrow places; not within a line. */
  density?: 'compact'
  /** Handed on to an embedding that draws prose itself; nothing here reads it. */
  depthCap?: number
  codeTheme?: string
  codeHeader?: 'compact'
  /** "always" loads the pictures of strangers unasked. */
  remoteImages?: 'always'
  /** These three hold below the level `full`, where the surroundings decide. */
  math?: boolean
  rawHtml?: boolean
  dataImages?: 'allow'
  themeMode?: string
}

/** The text as it is written, while what draws it isn't there, or when that has failed. */
function PlainFace({ source, level, className, isStreaming, hasFailed }: RichContentProps & { hasFailed?: boolean }) {
  const isInDirective = useInDirectiveFence()
  const mayEndInIsland = useUnifiedBlocks() && (isStreaming ?? isInDirective)
  const text = mayEndInIsland ? proseBeforeOpenIsland(source) : source
  const waiting = { 'data-rich-content-host-loading': hasFailed ? undefined : '' }
  if (level === 'inline') {
    return (
      <span {...waiting} className={className}>
        {text}
      </span>
    )
  }
  const isSoonDrawn = level === 'full' && !hasFailed && !isPlainTitleText(text)
  return (
    <div
      {...waiting}
      // Nobody wants to see the source of tables and quizzes for a moment. If the wait is long, it is better than nothing.
      className={cn(
        'whitespace-pre-wrap wrap-anywhere',
        isSoonDrawn && 'transition-opacity delay-1000 starting:opacity-0',
        className,
      )}
    >
      {text}
    </div>
  )
}

/** Sets the options for all that is inside. One that isn't given changes nothing. */
function Options({ children, ...props }: RichContentProps & { children: ReactNode }) {
  const { level, math, rawHtml, dataImages, density } = props
  const syntax = level === 'full' ? {} : { math, rawHtml, dataImages: dataImages === 'allow' || undefined }
  const isInline = level === 'inline'
  const body =
    props.headingAnchors === false && !isInline ? (
      <HeadingAnchorsProvider value={false}>{children}</HeadingAnchorsProvider>
    ) : (
      children
    )
  return (
    <ThemeModeScope value={props.themeMode}>
      <SyntaxOptionsProvider {...syntax}>
        <TrustedImagesProvider value={props.remoteImages === 'always'}>
          <CodeThemeProvider value={props.codeTheme}>
            <CodeHeaderProvider value={isInline ? undefined : props.codeHeader}>
              {density === 'compact' && !isInline ? <CompactLook>{body}</CompactLook> : body}
            </CodeHeaderProvider>
          </CodeThemeProvider>
        </TrustedImagesProvider>
      </SyntaxOptionsProvider>
    </ThemeModeScope>
  )
}

function StandardText({ source, isStreaming, className, depthCap, variant, imagePolicy }: RichContentProps) {
  const StandardLevel = useHostCapability('StandardLevel')
  if (StandardLevel) return <StandardLevel {...{ source, isStreaming, className, depthCap, variant, imagePolicy }} />
  return <MarkdownCoreFace {...{ source, isStreaming, className, imagePolicy }} standsInFor="StandardLevel" />
}

function FullText(props: RichContentProps) {
  const { source, isStreaming, className, imagePolicy, variant } = props
  const { onContentChange, applyLocalEdits, analysisData } = props
  const { messageId, conversationId, allowFullScreenEditor, hideCopyButton } = props
  const answer = (
    <MarkdownStream
      content={source}
      isStreamActive={isStreaming}
      {...{ className, imagePolicy, onContentChange, applyLocalEdits, analysisData }}
      {...{ messageId, conversationId, allowFullScreenEditor, hideCopyButton }}
    />
  )
  return variant === 'reading' ? <ReadingLook>{answer}</ReadingLook> : answer
}

const inlineOf = ({ source, className, links, imagePolicy, gfmCell, isStreaming }: RichContentProps) => (
  <RichContentInline {...{ source, className, links, imagePolicy, gfmCell }} streaming={isStreaming} />
)

const TEXTS = { inline: inlineOf, standard: StandardText, full: FullText }

/** Shows a text that a person or a model has written. Without a host, and before its code has come, the text is there too. */
export function RichContent(props: RichContentProps) {
  const { source, level } = props
  if (level === 'inline' && isPlainTitleText(source)) return inlineOf(props)
  const Text = TEXTS[level] ?? FullText
  return (
    <RichContentHostSuspense fallback={<PlainFace {...props} />}>
      <MarkdownErrorBoundary boundary="RichContent" resetKey={source} fallback={<PlainFace {...props} hasFailed />}>
        <Options {...props}>
          <Text {...props} />
        </Options>
      </MarkdownErrorBoundary>
    </RichContentHostSuspense>
  )
}
