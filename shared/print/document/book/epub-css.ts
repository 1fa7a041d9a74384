import { CELL_PICTURE } from '../tree/parts'
import { COMMON_CSS } from '../web-page/common-css'

/** How a book looks where the reader's own settings don't say otherwise. */
export const EPUB_CSS = `body { font-family: Georgia, "Times New Roman", serif; line-height: 1.5; color: #1f2937; margin: 0 5% }
h1, h2, h3, h4, h5, h6 { font-family: "Helvetica Neue", Arial, sans-serif; line-height: 1.25; page-break-after: avoid; break-after: avoid; color: #111827 }
p { margin: 0 0 0.7em; orphans: 2; widows: 2; hyphens: auto; -epub-hyphens: auto }
pre.doc-code { font-family: Menlo, Consolas, monospace; font-size: 0.8em; white-space: pre-wrap; background: #f6f8fa; padding: 0.6em; border: 1px solid #e5e7eb; page-break-inside: avoid; break-inside: avoid }
code { font-family: Menlo, Consolas, monospace; font-size: 0.9em }
.doc-table-wrap { margin-bottom: 1em }
table { border-collapse: collapse; width: 100%; font-size: 0.9em }
th, td { border-bottom: 1px solid #e5e7eb; padding: 0.25em 0.4em; text-align: left; vertical-align: top }
th { border-bottom: 1.5px solid #111827 }
caption, figcaption, .doc-caption { font-size: 0.9em; color: #4b5563; text-align: left }
.doc-caption-label { font-weight: bold; color: #111827 }
figure { margin: 1em 0; text-align: center; page-break-inside: avoid; break-inside: avoid }
figure img { max-width: 100% }
.doc-picture img { max-width: 100%; max-height: ${CELL_PICTURE.height}pt }
blockquote { margin: 0 0 0.8em; padding-left: 1em; border-left: 3px solid #d1d5db; color: #4b5563 }
${COMMON_CSS}
ul.doc-task-list { padding-left: 0.2em }
.doc-task-box { display: inline-block; width: 0.8em; height: 0.8em; border: 1px solid #374151; margin-right: 0.4em }
.doc-task-box.is-checked { background: #374151 }
.doc-bibliography .doc-ref { padding-left: 2em; text-indent: -2em }
.doc-cover { text-align: center; margin-top: 30% }
.doc-cover-logo { max-height: 5em }
.doc-cover-title { font-size: 2em }
.orvek-page-break { page-break-after: always; break-after: page }
.doc-math-display { display: block; margin: 0.6em 0; text-align: center }
`
