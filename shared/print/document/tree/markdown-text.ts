import { heavyParagraphsSyntax } from '@quendal/rich-content/heavy-paragraphs'
import { escapeMarksSyntax, gfmSyntax } from '@quendal/rich-content/syntax-extensions'
import type { Root } from 'mdast'
import remarkParse from 'remark-parse'
import { unified } from 'unified'

/** Reads what the pages read, so that paper and screen agree. */
const processor = unified()
  .use(remarkParse)
  .use([heavyParagraphsSyntax, [gfmSyntax, { singleTilde: false }], escapeMarksSyntax])
  .freeze()

export const parseMarkdown = (text: string): Root => processor.parse(text) as Root
