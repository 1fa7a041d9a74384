import { cn } from '@quendal/design-system/cn'
import { CitationMarkerInline } from '@quendal/rich-content/blocks/app-bindings/markdown'
import type { ComponentProps } from 'react'
import { splitVariableChips, VariableChipWithPeek } from '../../variables'
import type { ElementNodeProps, MarkdownComponents } from '../element-components'
import { nodeText } from '../node-text'
import { directionOf } from './direction'
import { ProseAnchor } from './links/prose-anchor'
import { MathDisplayCopyFrame } from './math-copy-frame'
import { MarkdownInput } from './tasks/markdown-input'

type ElementProps<Tag extends 'code' | 'em' | 'span' | 'strong'> = ComponentProps<Tag> & ElementNodeProps

const Strong = ({ node, className, ...props }: ElementProps<'strong'>) => (
  <strong {...props} dir={directionOf(node).dir} className={cn('font-extrabold', className)} />
)

const Emphasis = ({ node, className, ...props }: ElementProps<'em'>) => (
  <em {...props} dir={directionOf(node).dir} className={cn('text-primary-ink italic', className)} />
)

function InlineCode({ node, className, children, ...props }: ElementProps<'code'>) {
  if (className?.startsWith('language-')) {
    return (
      <code {...props} className={className}>
        {children}
      </code>
    )
  }
  const text = node ? nodeText(node) : ''
  const hasChips = text.includes('{{')
  return (
    <code
      {...props}
      data-kind-source="explicit"
      className={cn(
        'orvek-md-code rounded-sm px-1 py-0.5 font-medium font-mono text-[0.9em] [overflow-wrap:anywhere]',
        // A chip has a wash of its own. On a second one it could hardly be read.
        !hasChips && 'bg-fill-secondary',
        className,
      )}
    >
      {hasChips ? splitVariableChips(text) : children}
    </code>
  )
}

/** A typeset formula consists of hundreds of spans. Only the outermost one gets a frame. */
function Span({ node: _, ...props }: ElementProps<'span'>) {
  if (!props.className?.split(' ').includes('katex-display')) return <span {...props} />
  return (
    <MathDisplayCopyFrame>
      <span {...props} />
    </MathDisplayCopyFrame>
  )
}

const Citation = ({ node: _, ...props }: ComponentProps<typeof CitationMarkerInline> & ElementNodeProps) => (
  <CitationMarkerInline {...props} />
)

const Variable = ({ node: _, ...props }: ComponentProps<typeof VariableChipWithPeek> & ElementNodeProps) => (
  <VariableChipWithPeek {...props} />
)

export const PROSE_INLINE_ELEMENTS: MarkdownComponents = {
  a: ProseAnchor,
  code: InlineCode,
  em: Emphasis,
  input: MarkdownInput,
  span: Span,
  strong: Strong,
  'orvek-cite': Citation,
  'orvek-variable': Variable,
}
