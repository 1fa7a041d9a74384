import { isPlainTitleText } from '@quendal/rich-content/blocks/header/plain-title'
import type { ImagePolicy } from '@quendal/rich-content/contexts/image-policy'
import { lateView } from '../../blocks/late-engine/late-view'
import { InlineFace, PlainParagraph } from './inline-face'

export interface RichContentInlineProps {
  source: string
  className?: string
  /** "text" draws links as their words, for a place that is itself a link or a button. */
  links?: 'link' | 'text'
  streaming?: boolean
  imagePolicy?: ImagePolicy | 'inherit'
  /** The source is the text of a table's cell. */
  gfmCell?: boolean
}

const useInlineMarkdown = lateView('rich-content-inline', async () => {
  const part = await import('./inline-markdown')
  await part.preloadMarkdownCore()
  return part
})

function Marked(props: RichContentInlineProps) {
  const InlineMarkdown = useInlineMarkdown()
  if (InlineMarkdown) return <InlineMarkdown {...props} />
  return (
    <InlineFace className={props.className}>
      <PlainParagraph text={props.source} isWaiting />
    </InlineFace>
  )
}

/** Markdown that can stand in a sentence, a heading or a table's cell. Most titles are plain, and load nothing. */
export function RichContentInline(props: RichContentInlineProps) {
  const { source, className } = props
  if (source.trim() === '') return null
  if (!isPlainTitleText(source)) return <Marked {...props} />
  return (
    <InlineFace className={className}>
      <PlainParagraph text={source} />
    </InlineFace>
  )
}

export default RichContentInline
