import { ownValue } from '@quendal/kit/own-value'
import type { ReactNode } from 'react'

/** What is said of a block while it is being written, by its type. */
const BLOCK_WRITING_WORDS = {
  mermaid: 'Drawing a diagram',
  diagram: 'Drawing a diagram',
  chart: 'Drawing a chart',
  map: 'Drawing a map',
  stats: 'Drawing the figures',
  table: 'Writing a table',
  code: 'Writing code',
  markdown: 'Writing markdown',
} as const

interface BlockWritingProps {
  readonly type: string
  readonly words?: string
}

const wordsFor = (type: string) => `Writing ${type.replace(/[_-]+/g, ' ').trim().toLowerCase()}`

const BlockWritingNote = ({
  type,
  words = wordsFor(type),
  children,
}: BlockWritingProps & { readonly children?: ReactNode }) => (
  <div data-block-writing={type}>
    <p role="status" aria-busy className="text-footnote text-muted-foreground">
      {words}…
    </p>
    {children}
  </div>
)

/** Stands in a block's place until there is something of it to show. */
export const BlockWritingPlaceholder = ({ type, words }: BlockWritingProps) => (
  <BlockWritingNote type={type} words={words ?? ownValue<string>(BLOCK_WRITING_WORDS, type)} />
)
