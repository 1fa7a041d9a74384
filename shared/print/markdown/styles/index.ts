import { mathStylesheet } from '../../page/math-stylesheet'
import type { SkinName } from '../converter/skins'
import { MARKDOWN_ARTICLE_CSS, MARKDOWN_ARTICLE_TOKENS_CSS } from './article-css'
import { MARKDOWN_DOCUMENT_CSS, MARKDOWN_DOCUMENT_TOKENS_CSS } from './document-css'
import { MARKDOWN_PAGE_CSS, PAGE_WITHOUT_COUNTER_CSS } from './page-css'
import { MARKDOWN_SHARED_CSS } from './shared-css'

interface MarkdownStylesheetOptions {
  readonly skin?: SkinName
  /** The number of each page, where the engine draws any. */
  readonly pageNumbers?: boolean
  /** Other values of the `--orvek-print-` properties, as a rule for `:root`. */
  readonly tokens?: string
  readonly extraCss?: string
}

/** The whole sheet for a converted text. What the caller gives comes last, and so holds. */
export function getMarkdownStylesheet(options: MarkdownStylesheetOptions = {}): string {
  const { skin = 'document', pageNumbers = true, tokens = '', extraCss = '' } = options
  return [
    ...(skin === 'article'
      ? [MARKDOWN_ARTICLE_TOKENS_CSS, MARKDOWN_ARTICLE_CSS]
      : [MARKDOWN_DOCUMENT_TOKENS_CSS, MARKDOWN_DOCUMENT_CSS]),
    MARKDOWN_SHARED_CSS,
    mathStylesheet,
    pageNumbers ? MARKDOWN_PAGE_CSS : PAGE_WITHOUT_COUNTER_CSS,
    tokens,
    extraCss,
  ]
    .filter((part) => part.trim() !== '')
    .join('\n')
}
