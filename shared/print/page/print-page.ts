import { escapeHtml } from '@quendal/kit/escape-html'
import { PAGE_STYLES } from './page-styles'
import { styleText } from './style-text'

export const DEFAULT_PAGE_TITLE = 'AI Response'

/** The buttons of a page that stands in a window of its own. The print window gives them handlers that work there. */
export const PRINT_ACTIONS = `<div class="print-actions">
<button class="print-btn print-btn-primary" onclick="window.print()">Print / Save as PDF</button>
<button class="print-btn print-btn-secondary" onclick="window.close()">Close</button>
</div>`

export interface WholePage {
  readonly title: string
  readonly css: string
  readonly body: string
}

export const wholePage = ({ title, css, body }: WholePage): string => `<!doctype html>
<html lang="en">
<head>
<meta charset="UTF-8">
<meta name="viewport" content="width=device-width,initial-scale=1.0">
<title>${escapeHtml(title)}</title>
<style>
${styleText(css)}
</style>
</head>
<body>
${body}
</body>
</html>
`

/** A whole page for paper. The content is placed as it is, so it must be safe already. */
export const printPageHtml = (content: string, title: string = DEFAULT_PAGE_TITLE, extraCss = ''): string =>
  wholePage({
    title,
    css: `${PAGE_STYLES}\n${extraCss}`,
    body: `${PRINT_ACTIONS}\n<div class="content">${content}</div>`,
  })
