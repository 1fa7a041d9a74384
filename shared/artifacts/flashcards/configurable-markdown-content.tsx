/*
 * Renders the Markdown of a card's side. The text passes a gate, is repaired, and then goes to the
 * Markdown core with a set of elements that suits centred or start-aligned text. Until the host is
 * ready, the raw text stands in with its line breaks kept. Whatever the repair reports as
 * violations is passed on together with the message id. Directions are worked out from the words,
 * for the whole side and again for most blocks within it.
 */
import { cn } from '@quendal/design-system/cn'
import { KindTextGate } from '@quendal/rich-content/chat-markdown/kind-text-gate'
import { useDelimiterReport } from '@quendal/rich-content/delimiter-report'
import type { ElementNodeProps, MarkdownComponents } from '@quendal/rich-content/element-components'
import { MarkdownCore, RichContentHostSuspense } from '@quendal/rich-content/markdown-core'
import { nodeText } from '@quendal/rich-content/node-text'
import { PROSE_INLINE_ELEMENTS } from '@quendal/rich-content/prose/inline-elements'
import { textDirection } from '@quendal/rich-content/prose-normaliser/text-direction'
import { type ComponentProps, useMemo } from 'react'
import { repairFace } from './face-repairs'

/**
 * Names this renderer both to the gate and in the delimiter reports, so the two agree.
 */
const NAME = 'ConfigurableMarkdownContent'

interface ConfigurableMarkdownContentProps {
  content: string
  isStreamActive?: boolean
  /** The class of the text's size. */
  fontSize: string
  isCentred: boolean
  /** For reports. */
  messageId?: string
}

/** The text of a card's side, in the size and place that the card chooses. */
export function ConfigurableMarkdownContent(props: ConfigurableMarkdownContentProps) {
  const { content, isStreamActive } = props
  return (
    <RichContentHostSuspense
      fallback={
        <div data-rich-content-host-loading="" className="whitespace-pre-wrap">
          {content}
        </div>
      }
    >
      <KindTextGate component={NAME} content={content} isStreamActive={isStreamActive} showCopyButton={false}>
        <Body {...props} />
      </KindTextGate>
    </RichContentHostSuspense>
  )
}

function Body({ content, isStreamActive = false, fontSize, isCentred, messageId }: ConfigurableMarkdownContentProps) {
  // The repair runs again only when the content changes, not when just the size or alignment does.
  const { text, violations } = useMemo(() => repairFace(content), [content])
  useDelimiterReport(violations, { renderPath: NAME, isStreamActive, messageId })
  return (
    <div
      dir={textDirection(content)}
      className={cn(
        'math-content-wrapper wrap-anywhere w-full min-w-0 font-medium',
        isCentred ? 'text-center leading-relaxed' : 'text-start leading-snug',
        fontSize,
      )}
    >
      <MarkdownCore preset="rich" components={isCentred ? CENTRED_ELEMENTS : ELEMENTS} streaming={isStreamActive}>
        {text}
      </MarkdownCore>
    </div>
  )
}

type Tag = 'p' | 'ul' | 'ol' | 'li' | 'blockquote' | 'h1' | 'h2' | 'h3' | 'h4' | 'h5' | 'h6'

/** Each element reads in the direction of its own words. Its size is that of the card. */
const directed = (Tag: Tag, look: string) =>
  function Directed({ node, className, children, start }: ComponentProps<'ol'> & ElementNodeProps) {
    // `start` is passed on only for an ordered list, so that a list beginning at 3 keeps its
    // number. Without a node there are no words to judge by, and `dir` is left out.
    return (
      <Tag
        dir={node && textDirection(nodeText(node))}
        className={cn(look, className)}
        {...(Tag === 'ol' && start !== undefined && { start })}
      >
        {children}
      </Tag>
    )
  }

/**
 * What a paragraph holding only `&nbsp;` reads as. The repair of a face writes such paragraphs for
 * blank lines.
 */
const SPACER = '\u00a0'

/**
 * Tells three cases apart: a spacer becomes an empty gap of 0.75em, a lone formula is centred, and
 * other text starts at its own side.
 */
function Paragraph({ node, children }: ComponentProps<'p'> & ElementNodeProps) {
  const text = node ? nodeText(node) : ''
  if (text === SPACER) return <div className="h-[0.75em]" />
  // A formula amid words isn't an only child, so that paragraph stays aligned with the text.
  const only = node?.children.length === 1 ? node.children[0] : undefined
  // The class may be a list, which String joins with commas: ['katex', 'x'] becomes 'katex,x' and
  // still matches.
  const isFormula = only?.type === 'element' && String(only.properties.className ?? '').includes('katex')
  return (
    <p dir={textDirection(text)} className={isFormula ? 'my-2 text-center text-base' : 'my-1 text-start'}>
      {children}
    </p>
  )
}

/**
 * Sets no direction of its own, so it takes that of the wrapper. A spacer is drawn here as a
 * normal line.
 */
const CentredParagraph = ({ children }: ComponentProps<'p'>) => <p className="text-center">{children}</p>

/** Its lines stay as they are, without the frame that code has in prose. */
const Code = ({ node }: ComponentProps<'pre'> & ElementNodeProps) => (
  <pre className="my-1 whitespace-pre-wrap rounded-sm bg-fill-secondary px-2 py-1 text-start font-mono text-[0.85em]">
    {node && nodeText(node).replace(/\n$/, '')}
  </pre>
)

const nothing = () => null

/**
 * Entries after the spread replace the shared inline elements of the same name, so the order
 * matters.
 */
const ELEMENTS: MarkdownComponents = {
  ...PROSE_INLINE_ELEMENTS,
  // Takes `node` out, as it is a syntax tree object and no attribute for the DOM.
  span: ({ node: _, ...props }: ComponentProps<'span'> & ElementNodeProps) => <span {...props} />,
  p: Paragraph,
  pre: Code,
  ul: directed('ul', 'orvek-md-ul my-1 list-disc ps-6 text-start'),
  ol: directed('ol', 'orvek-md-ol my-1 list-decimal ps-6 text-start'),
  li: directed('li', 'mt-1 [&.task-list-item]:-ms-5 [&.task-list-item]:list-none'),
  blockquote: directed('blockquote', 'my-1 border-primary/50 border-s-3 bg-fill-secondary py-1 ps-3 italic'),
  h1: directed('h1', 'font-bold text-primary-ink text-xl'),
  h2: directed('h2', 'font-semibold text-lg text-primary-ink'),
  h3: directed('h3', 'font-semibold text-base text-primary-ink'),
  h4: directed('h4', 'font-semibold text-primary-ink text-sm'),
  h5: directed('h5', 'font-semibold text-primary-ink text-sm'),
  h6: directed('h6', 'font-semibold text-primary-ink text-sm'),
  // A card has no room for a table.
  table: nothing,
}

/**
 * Only paragraphs differ; lists, quotes and code keep their start alignment on a centred card.
 */
const CENTRED_ELEMENTS: MarkdownComponents = { ...ELEMENTS, p: CentredParagraph }
