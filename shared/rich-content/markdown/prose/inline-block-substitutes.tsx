import type { ReactNode } from 'react'
import type { MarkdownComponents } from '../element-components'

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
  // They belong to what stands above them, and so begin no block of their own.
  dd: ({ children }: SubstituteProps) => <span className="block ps-4">{children}</span>,
  dt: ({ children }: SubstituteProps) => <span className="block font-semibold">{children}</span>,
  figcaption: ({ children }: SubstituteProps) => (
    <span className="block text-footnote text-muted-foreground">{children}</span>
  ),
  summary: ({ children }: SubstituteProps) => <span className="font-medium">{children} </span>,
  'orvek-csv': sourceSpan('block whitespace-pre-wrap font-mono text-footnote'),
  'orvek-embed': ({ children }: SubstituteProps) => <span>{children}</span>,
  'orvek-nested': sourceSpan('block whitespace-pre-wrap'),
  'orvek-toc': () => null,
}
