import { ARTICLE_TOKENS, colorsOf, PRINTS_ITS_BACKGROUND, SYSTEM_FONT, tokensCss } from './tokens'

const color = colorsOf(ARTICLE_TOKENS)
const CODE_FONT = "'JetBrains Mono', 'Fira Code', monospace"

export const MARKDOWN_ARTICLE_TOKENS_CSS = tokensCss(ARTICLE_TOKENS)

/** Styles plain elements, so it belongs into a page of its own. */
export const MARKDOWN_ARTICLE_CSS = `
*, *::before, *::after { box-sizing: border-box; margin: 0; padding: 0; }
body { max-width: 780px; margin: 0 auto; padding: 32px 40px; background: ${color('bg')}; color: ${color('fg')}; font: 11pt/1.7 Georgia, 'Times New Roman', serif; overflow-wrap: break-word; }
.print-actions { display: flex; gap: 10px; margin-bottom: 24px; padding-bottom: 18px; border-bottom: 2px solid ${color('border')}; }
.print-btn { padding: 8px 20px; border: 0; border-radius: 8px; font: 600 13px/1.5 ${SYSTEM_FONT}; cursor: pointer; }
.print-btn:hover { opacity: 0.85; }
.print-btn-primary { background: ${color('accent')}; color: ${color('bg')}; }
.print-btn-secondary { border: 1px solid ${color('border-muted')}; background: ${color('surface-sunken')}; color: ${color('fg-muted')}; }
h1, h2, h3, h4, h5, h6 { margin: 1.6em 0 0.5em; color: ${color('heading')}; font-family: ${SYSTEM_FONT}; font-weight: 700; line-height: 1.3; break-after: avoid; }
h1 { margin-top: 0; padding-bottom: 0.3em; border-bottom: 2px solid ${color('border')}; font-size: 24pt; }
h2 { padding-bottom: 0.2em; border-bottom: 1px solid ${color('border')}; font-size: 18pt; }
h3 { font-size: 14pt; }
h4 { font-size: 12pt; }
h5, h6 { font-size: 11pt; }
p { margin: 0 0 0.9em; orphans: 3; widows: 3; }
a { color: ${color('accent')}; text-decoration: underline; overflow-wrap: anywhere; }
ul, ol { margin: 0 0 0.9em; padding-left: 1.8em; }
li { margin-bottom: 0.3em; break-inside: avoid; }
li > ul, li > ol { margin: 0.3em 0 0; }
blockquote { margin: 0 0 0.9em; padding: 0.6em 1em; border-left: 4px solid ${color('quote-border')}; border-radius: 0 6px 6px 0; background: ${color('quote-bg')}; font-style: italic; break-inside: avoid; }
.inline-code { padding: 0.1em 0.35em; border: 1px solid ${color('line')}; border-radius: 4px; background: ${color('code-bg')}; color: ${color('ink')}; font: 9.5pt ${CODE_FONT}; }
.code-block-wrapper { margin: 0 0 1.1em; border: 1px solid ${color('line')}; border-radius: 8px; overflow: hidden; break-inside: avoid; }
.code-lang { display: block; padding: 4px 12px; background: ${color('surface')}; color: ${color('fg-subtle')}; font: 600 9pt/1.5 ${SYSTEM_FONT}; letter-spacing: 0.04em; text-transform: uppercase; }
.code-block { padding: 12px 16px; background: ${color('ink')}; color: ${color('line')}; font: 9pt/1.55 ${CODE_FONT}; white-space: pre; tab-size: 2; overflow-x: auto; }
.code-block code { font: inherit; }
table { width: 100%; margin: 0 0 1.1em; border-collapse: collapse; font-size: 10pt; break-inside: avoid; }
th { padding: 7px 12px; border: 1px solid ${color('table-head-border')}; background: ${color('table-head-bg')}; color: ${color('surface')}; font: 600 9.5pt/1.4 ${SYSTEM_FONT}; text-align: left; }
td { padding: 6px 12px; border: 1px solid ${color('line')}; vertical-align: top; }
tbody tr:nth-child(even) td { background: ${color('surface')}; }
hr { margin: 2em 0; border: 0; border-top: 2px solid ${color('border')}; }
figure { margin: 1.2em 0; text-align: center; break-inside: avoid; }
img { max-width: 100%; height: auto; }
figure img { border-radius: 6px; }
figcaption { margin-top: 0.4em; color: ${color('fg-subtle')}; font: 9.5pt/1.4 ${SYSTEM_FONT}; }
@media print {
  body { max-width: none; padding: 0; font-size: 10.5pt; }
  .print-actions { display: none; }
  .code-block-wrapper, .code-lang, .code-block, th, blockquote { ${PRINTS_ITS_BACKGROUND} }
  a[href]:not([href^="#"], [href^="javascript:"])::after { content: " (" attr(href) ")"; color: ${color('fg-subtle')}; font-size: 9pt; word-break: break-all; }
  a:has(> .orvek-address, > img)::after { content: none; }
  h1, h2, h3 { break-after: avoid; }
  .code-block-wrapper, blockquote, table { break-inside: avoid; }
}
`.trim()
