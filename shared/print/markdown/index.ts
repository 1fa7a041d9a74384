// All that stored code may ask of printed markdown. The application itself imports the one module that it needs.

export {
  isPageBreakLine,
  PAGE_BREAK_CLASS,
  PAGE_BREAK_MARKER as PAGE_BREAK_MARKDOWN,
  splitAtPageBreaks,
} from '@quendal/rich-content/page-breaks'
export { unwrapArtifactsToMarkdown } from './answer-text/artifact-text'
export { hasThinkingContent, removeThinkingContent } from './answer-text/thinking'
export type { MarkdownToHtmlOptions } from './converter/conversion-state'
export { markdownToArticleHtml, markdownToHtml, markdownToHtmlForSkin } from './converter/convert'
export type { MarkdownNotice } from './converter/markdown-notice'
export type { SkinName } from './converter/skins'
export { type MarkdownPageOptions, renderMarkdownDocument } from './markdown-page'
export { listPrintBlocks, resolvePrintBlocks } from './print-blocks'
export {
  type PrepareBlock,
  type PrintBlockRequest,
  type PrintForm,
  printBlockKey,
  type RenderBlock,
} from './print-form'
export { printMarkdown, printMarkdownWhenReady } from './print-markdown'
export { getMarkdownStylesheet } from './styles'
export { MARKDOWN_ARTICLE_CSS, MARKDOWN_ARTICLE_TOKENS_CSS } from './styles/article-css'
export { MARKDOWN_DOCUMENT_CSS, MARKDOWN_DOCUMENT_TOKENS_CSS } from './styles/document-css'
export { MARKDOWN_PAGE_CSS, PRINT_ACTIONS_CSS } from './styles/page-css'
export { MARKDOWN_SHARED_CSS } from './styles/shared-css'
