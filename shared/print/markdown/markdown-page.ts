import { DEFAULT_PAGE_TITLE, PRINT_ACTIONS, wholePage } from '../page/print-page'
import { markdownToHtmlForSkin } from './converter/convert'
import type { OnNotice } from './converter/markdown-notice'
import type { SkinName } from './converter/skins'
import type { RenderBlock } from './print-form'
import { getMarkdownStylesheet } from './styles'
import { PRINT_ACTIONS_CSS } from './styles/page-css'

export interface MarkdownPageOptions {
  readonly skin?: SkinName
  readonly title?: string
  /** Takes the converter's place. Its HTML is placed as it is, so it must be safe already. */
  readonly convertToHtml?: (markdown: string) => string
  /** Takes the place of the whole sheet. */
  readonly css?: string
  readonly tokens?: string
  readonly extraCss?: string
  /** Shows the buttons "Print / Save as PDF" and "Close". */
  readonly withPrintActions?: boolean
  readonly onNotice?: OnNotice
  readonly renderBlock?: RenderBlock
}

/** The markdown as a whole page for paper. */
export function renderMarkdownDocument(markdown: string, options: MarkdownPageOptions = {}): string {
  const { skin = 'document', title, withPrintActions = false, onNotice, renderBlock } = options
  const { tokens, extraCss, css = getMarkdownStylesheet({ skin, tokens, extraCss }) } = options
  const content = options.convertToHtml
    ? options.convertToHtml(markdown)
    : markdownToHtmlForSkin(markdown, skin, { onNotice, renderBlock, isForPaper: true })
  const stylesButtons = withPrintActions && skin === 'document'
  return wholePage({
    title: title || DEFAULT_PAGE_TITLE,
    css: stylesButtons ? `${css}\n${PRINT_ACTIONS_CSS}` : css,
    body: `${withPrintActions ? PRINT_ACTIONS : ''}\n<div class="content">${content}</div>`,
  })
}
