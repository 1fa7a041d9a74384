import type { MathSpan } from '../../math/formulas'
import type { CaptionRecord, DocumentBlock, DocumentInline, DocumentTree } from './document-tree'

const inInlines = (inlines: readonly DocumentInline[]): MathSpan[] =>
  inlines.flatMap((inline) => {
    if (inline.type === 'math') return { tex: inline.tex, display: inline.display }
    return 'children' in inline ? inInlines(inline.children) : []
  })

const inCaption = (caption: CaptionRecord | undefined) => inInlines(caption?.children ?? [])

const inBlocks = (blocks: readonly DocumentBlock[]): MathSpan[] =>
  blocks.flatMap((block) => {
    switch (block.type) {
      case 'math':
        return { tex: block.tex, display: true }
      case 'heading':
      case 'paragraph':
        return inInlines(block.children)
      case 'list':
        return block.items.flatMap(({ children }) => inBlocks(children))
      case 'blockquote':
        return inBlocks(block.children)
      case 'table':
        return [...[block.header, ...block.rows].flat().flatMap(inInlines), ...inCaption(block.caption)]
      case 'figure':
        return inCaption(block.caption)
      default:
        return []
    }
  })

/** The document's formulas in their order. */
export const collectMath = ({ sections, notes }: DocumentTree): MathSpan[] => [
  ...sections.flatMap(({ blocks }) => inBlocks(blocks)),
  ...notes.flatMap(({ children }) => inBlocks(children)),
]
