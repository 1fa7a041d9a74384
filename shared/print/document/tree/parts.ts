// Walks a document for those who look for something in all of it.
import { announcesNext } from '../../announces-next'
import type {
  DocumentBlock,
  DocumentInline,
  DocumentSection,
  DocumentTree,
  TableBlock,
  TableCell,
} from './document-tree'
import { plainText } from './plain-text'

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

/** Markdown has no table without a row for its heads, so people leave that empty. */
export const hasHeads = ({ header, rows }: TableBlock): boolean =>
  rows.length === 0 || header.some((cell) => plainText(cell).trim() !== '' || cell.some(({ type }) => type === 'image'))

const TEXTS: readonly (DocumentBlock['type'] | undefined)[] = ['paragraph', 'heading', 'pageBreak', 'rule', undefined]

/** Whether the block is a line of text that stays with the table, list or the like below it. */
export const announcesBlock = (block: DocumentBlock, next: DocumentBlock | undefined): boolean =>
  block.type === 'paragraph' && !TEXTS.includes(next?.type) && announcesNext(plainText(block.children))

type Picture = Extract<DocumentInline, { type: 'image' }>

/** The picture of a cell that holds nothing else. */
export function lonePicture(inlines: TableCell): Picture | undefined {
  const [first, ...others] = inlines.filter((inline) => inline.type !== 'text' || inline.value.trim() !== '')
  if (!first || others.length > 0) return undefined
  if (first.type === 'image') return first
  return 'children' in first ? lonePicture(first.children) : undefined
}

/** Higher pictures would tear the rows of a table apart. In points. */
export const CELL_PICTURE = { width: 90, height: 72 }

/** The block's words and what stands among them, but not that of blocks within it. */
export const inlinesOf = (block: DocumentBlock): DocumentInline[] => ownInlines(block).flatMap(withInnerInlines)
