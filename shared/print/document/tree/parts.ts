// Walks a document for those who look for something in all of it.
import type { DocumentBlock, DocumentInline, DocumentSection, DocumentTree } from './document-tree'

/** Sections that have something to show. A text may begin with the mark of its second one. */
export const filledSections = ({ sections }: DocumentTree): readonly DocumentSection[] =>
  sections.filter(({ blocks }) => blocks.length > 0)

/** The block and all blocks within it. */
export const withInnerBlocks = (block: DocumentBlock): readonly DocumentBlock[] => {
  if (block.type === 'list') return [block, ...block.items.flatMap(({ children }) => children.flatMap(withInnerBlocks))]
  return block.type === 'blockquote' ? [block, ...block.children.flatMap(withInnerBlocks)] : [block]
}

/** All blocks of the text and then of its notes, those within others too. */
export const allBlocks = ({ sections, notes }: DocumentTree): DocumentBlock[] => [
  ...sections.flatMap(({ blocks }) => blocks.flatMap(withInnerBlocks)),
  ...notes.flatMap(({ children }) => children.flatMap(withInnerBlocks)),
]

const withInnerInlines = (inline: DocumentInline): readonly DocumentInline[] =>
  'children' in inline ? [inline, ...inline.children.flatMap(withInnerInlines)] : [inline]

function ownInlines(block: DocumentBlock): readonly DocumentInline[] {
  switch (block.type) {
    case 'heading':
    case 'paragraph':
      return block.children
    case 'table':
      return [...[block.header, ...block.rows].flat(2), ...(block.caption?.children ?? [])]
    case 'figure':
      return block.caption?.children ?? []
    default:
      return []
  }
}

/** The block's words and what stands among them, but not that of blocks within it. */
export const inlinesOf = (block: DocumentBlock): DocumentInline[] => ownInlines(block).flatMap(withInnerInlines)
