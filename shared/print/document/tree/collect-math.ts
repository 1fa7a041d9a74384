/*
 * Lists each formula with whether it is set by itself, block by block.
 */
import type { MathSpan } from '../../math/formulas'
import type { DocumentTree } from './document-tree'
import { allBlocks, inlinesOf } from './parts'

/** The document's formulas in their order. */
export const collectMath = (tree: DocumentTree): MathSpan[] =>
  allBlocks(tree).flatMap((block) => {
    // A formula block is itself the formula, so its inlines aren't asked for.
    if (block.type === 'math') return { tex: block.tex, display: true }
    return inlinesOf(block).flatMap((inline) =>
      inline.type === 'math' ? { tex: inline.tex, display: inline.display } : [],
    )
  })
