import { markdownToReadableText } from '@quendal/rich-content/blocks/copy/readable-text'
import type { Nodes } from 'hast'
import type { ExportAssets, ExportNotice } from '../export/formats/export-format'
import { markdownToArticleHtml } from '../markdown/converter/convert'
import { renderMarkdownDocument } from '../markdown/markdown-page'
import { parseHtml, writeHtml } from '../safe-html'
import { applyInlineStyles } from './inline-styles'

export { INLINE_STYLE_PROFILES } from './inline-styles'

export interface ParseOptions {
  readonly onNotice?: (notice: ExportNotice) => void
  readonly assets?: ExportAssets
  readonly signal?: AbortSignal
}

export interface ParsedMarkdown {
  readonly markdown: string
}

/** A formula comes as MathML, and drawn by a style sheet, which no letter keeps. */
function withoutDrawnFormulas(html: string): string {
  const tree = parseHtml(html)
  const isDrawn = (node: Nodes) => node.type === 'element' && [node.properties.className].flat().includes('katex-html')
  const visit = (node: Nodes) => {
    if (!('children' in node)) return
    node.children = node.children.filter((child) => !isDrawn(child)) as typeof node.children
    for (const child of node.children) visit(child)
  }
  visit(tree)
  return writeHtml(tree)
}

/** Turns markdown into what other programs keep when it is pasted. */
export function createMarkdownHtmlEngine() {
  return {
    async parse(markdown: string, _options: ParseOptions = {}): Promise<ParsedMarkdown> {
      return { markdown }
    },
    fragment({ markdown }: ParsedMarkdown, { skin, profile }: { skin?: string; profile?: string } = {}): string {
      const html = markdownToArticleHtml(markdown)
      return skin === 'inline' ? applyInlineStyles(withoutDrawnFormulas(html), profile) : html
    },
    document: ({ markdown }: ParsedMarkdown, { title }: { title?: string } = {}): string =>
      renderMarkdownDocument(markdown, { ...(title && { title }) }),
    plainText: ({ markdown }: ParsedMarkdown): string => markdownToReadableText(markdown),
  }
}
