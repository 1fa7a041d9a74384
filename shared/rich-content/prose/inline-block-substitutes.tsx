import type { ReactNode } from 'react'
import type { MarkdownComponents } from '../markdown/element-components'

interface SubstituteProps {
  children?: ReactNode
}

interface SourceProps {
  'data-source'?: string
}

const blockSpan = (look: string) =>
  function BlockSpan({ children }: SubstituteProps) {
    return (
      <span data-rc-block="" className={look}>
        {children}
      </span>
    )
  }

const sourceSpan = (look: string) =>
  function SourceSpan({ 'data-source': source }: SourceProps) {
    return (
      <span data-rc-block="" className={look}>
        {source}
      </span>
    )
  }

const Block = blockSpan('block')

/** What stands for blocks where only words of a line fit. */
export const INLINE_BLOCK_SUBSTITUTES: MarkdownComponents = {
  aside: Block,
  details: Block,
  dl: Block,
  figure: Block,
  nav: Block,
  section: Block,
  'orvek-tab': Block,
  'orvek-tabs': Block,
  dd: blockSpan('block ps-4'),
  dt: blockSpan('block font-semibold'),
  figcaption: blockSpan('block text-footnote text-muted-foreground'),
  summary: ({ children }: SubstituteProps) => <span className="font-medium">{children} </span>,
  'orvek-csv': sourceSpan('block whitespace-pre-wrap font-mono text-footnote'),
  'orvek-embed': ({ children }: SubstituteProps) => <span>{children}</span>,
  'orvek-nested': sourceSpan('block whitespace-pre-wrap'),
  'orvek-toc': () => null,
}
