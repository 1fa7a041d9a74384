import { markdownToReadableText } from '@quendal/rich-content/blocks/copy/readable-text'
import type { ExportAssets, ExportNotice } from '../export/formats/export-format'
import { markdownToArticleHtml } from '../markdown/converter/convert'
import { renderMarkdownDocument } from '../markdown/markdown-page'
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

/** Turns markdown into what other programs keep when it is pasted. */
export function createMarkdownHtmlEngine() {
  return {
    async parse(markdown: string, _options: ParseOptions = {}): Promise<ParsedMarkdown> {
      return { markdown }
    },
    fragment({ markdown }: ParsedMarkdown, { skin, profile }: { skin?: string; profile?: string } = {}): string {
      const html = markdownToArticleHtml(markdown)
      return skin === 'inline' ? applyInlineStyles(html, profile) : html
    },
    document: ({ markdown }: ParsedMarkdown, { title }: { title?: string } = {}): string =>
      renderMarkdownDocument(markdown, { ...(title && { title }) }),
    plainText: ({ markdown }: ParsedMarkdown): string => markdownToReadableText(markdown),
  }
}
