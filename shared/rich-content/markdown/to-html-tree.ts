import type { Root as HtmlRoot } from 'hast'
import { toHast } from 'mdast-util-to-hast'
import { asRoot, type MarkdownNode } from './markdown-tree'
import { definitionListHandlers } from './syntax-extensions'

/** HTML stays as it is written until a later step reads it. */
export function toHtmlTree() {
  return (tree: MarkdownNode): HtmlRoot =>
    toHast(asRoot(tree), { allowDangerousHtml: true, handlers: definitionListHandlers }) as HtmlRoot
}
