// A document in plain words, as it goes along with a formatted copy.
import { loweredLetters, raisedWords } from '@quendal/kit/raised-letters'
import type { DocumentBlock, DocumentInline, DocumentTree } from '../document/tree/document-tree'
import { plainText } from '../document/tree/plain-text'

/** Formulas, breaks and note marks keep their place in a text of several lines. */
function writtenOut(inline: DocumentInline): string | undefined {
  if (inline.type === 'math') return inline.display ? `$$${inline.tex}$$` : `$${inline.tex}$`
  if (inline.type === 'noteRef') return `[${inline.n}]`
  if (inline.type === 'superscript') return raisedWords(plainText(inline.children))
  if (inline.type === 'subscript') return loweredLetters(plainText(inline.children))
  return inline.type === 'break' ? '\n' : undefined
}

const inlinesText = (inlines: readonly DocumentInline[]): string => plainText(inlines, writtenOut)

/** A table has one line for each of its rows. */
const cellText = (cell: readonly DocumentInline[]): string => inlinesText(cell).replaceAll(/\s+/g, ' ').trim()

/** A rule in a list is a line to write an answer on. */
const LINE_TO_WRITE_ON = '_'.repeat(40)

function listText(list: Extract<DocumentBlock, { type: 'list' }>, tree: DocumentTree, level: number): string {
  const indent = '  '.repeat(level)
  const lines = list.items.map(({ checked, children }, index) => {
    const marker = list.ordered ? `${list.start + index}.` : '-'
    const box = checked === undefined ? '' : checked ? '[x] ' : '[ ] '
    // Lists bring their own indentation.
    const parts = children.map((block) => {
      const text = block.type === 'rule' ? LINE_TO_WRITE_ON : blockText(block, tree, level + 1)
      return block.type === 'list' ? text : text.replaceAll('\n', `\n${indent}  `)
    })
    const [first = '', ...others] = parts
    const rest = others.map((part, place) => (children[place + 1]?.type === 'list' ? part : `${indent}  ${part}`))
    return `${indent}${marker} ${box}${[first, ...rest].join('\n')}`
  })
  return lines.join('\n')
}

function blockText(block: DocumentBlock, tree: DocumentTree, level = 0): string {
  switch (block.type) {
    case 'heading':
    case 'paragraph':
      return inlinesText(block.children)
    case 'list':
      return listText(block, tree, level)
    case 'blockquote':
      return blocksText(block.children, tree)
    case 'code':
      return block.value
    case 'table': {
      const caption = block.caption ? [`${block.caption.label}: ${inlinesText(block.caption.children)}`] : []
      const rows = [block.header, ...block.rows].map((row) => row.map(cellText).join('\t'))
      return [...caption, ...rows].join('\n')
    }
    case 'figure':
      return block.alt
    case 'math':
      return `$$${block.tex}$$`
    case 'notes':
      return tree.notes
        .map(({ n, children }) => `${n}. ${children.map((child) => blockText(child, tree)).join(' ')}`)
        .join('\n')
    case 'bibliography':
      return tree.bibliography.map(({ children }) => inlinesText(children)).join('\n')
    case 'rule':
    case 'pageBreak':
    case 'toc':
      return ''
  }
}

const blocksText = (blocks: readonly DocumentBlock[], tree: DocumentTree): string =>
  blocks.map((block) => blockText(block, tree)).join('\n\n')

export const documentText = (tree: DocumentTree): string =>
  tree.sections
    .map(({ blocks }) => blocksText(blocks, tree))
    .join('\n\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
