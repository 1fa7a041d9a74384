import { PAGE_BREAK_CLASS } from '@quendal/rich-content/page-breaks'
import type { DocumentSettings } from '../settings/document-settings'
import { CELL_PICTURE } from '../tree/parts'
import { COMMON_CSS } from './common-css'
import { marginBoxesCss, NO_MARGIN_BOXES } from './margin-boxes'

/** A page around the document may set its own colours. */
const color = (name: string, fallback: string) => `var(--orvek-print-${name}, ${fallback})`

const PAGE = color('page', '#ffffff')
const TEXT = color('text', '#1f2937')
const FAINT = color('muted', '#6b7280')
const MUTED = color('muted', '#4b5563')
const HEADING = color('heading', '#111827')
const BOX = color('heading', '#374151')
const LINK = color('link', '#1d4ed8')
const RULE = color('rule', '#d1d5db')
const CELL_RULE = color('rule', '#e5e7eb')
const DANGER = color('danger', '#b91c1c')

const points = (length: number) => `${Math.round(length * 100) / 100}pt`

/** The pages themselves: their sizes, margins, headers and footers. */
function pageRules(settings: DocumentSettings, size: string): string {
  const { page, header, footer, differentFirstPage } = settings
  const { top, right, bottom, left } = page.margins
  const look = `font: 9pt/1.2 var(--doc-font); color: ${FAINT}`
  return `@page {
size: ${size};
margin: ${[top, right, bottom, left].map(points).join(' ')};
${marginBoxesCss('top', header, settings, look)}
${marginBoxesCss('bottom', footer, settings, look)}
}
@page doc-portrait { size: ${points(page.width)} ${points(page.height)} }
@page doc-landscape { size: ${points(page.height)} ${points(page.width)} }
${differentFirstPage ? `@page :first { ${NO_MARGIN_BOXES} }\n` : ''}@page doc-cover { ${NO_MARGIN_BOXES} }`
}

/** The whole look of a document's web page, on screen and on paper. */
export function documentCss(settings: DocumentSettings): string {
  const { page, fontSize, hyphenate } = settings
  const { margins } = page
  const isLandscape = page.orientation === 'landscape'
  const width = isLandscape ? page.height : page.width
  const height = isLandscape ? page.width : page.height
  const textWidth = width - margins.left - margins.right
  const textHeight = height - margins.top - margins.bottom
  const em = (factor: number) => points(fontSize * factor)
  return `:root {
--doc-font: "Charter", "Georgia", "Cambria", "Times New Roman", serif;
--doc-sans: "Inter", "Helvetica Neue", "Arial", sans-serif;
--doc-mono: "SFMono-Regular", "Menlo", "Consolas", "Liberation Mono", monospace;
}
${pageRules(settings, `${points(width)} ${points(height)}`)}
html { background: ${PAGE} }
body { margin: 0; background: ${PAGE}; color: ${TEXT}; font: ${points(fontSize)}/1.5 var(--doc-font); -webkit-print-color-adjust: exact; print-color-adjust: exact }
.doc-landscape { page: doc-landscape }
.doc-portrait { page: doc-portrait }
.doc-section + .doc-section { break-before: page }
.doc-cols-2 { columns: 2; column-gap: 0.3in }
.doc-cols-3 { columns: 3; column-gap: 0.25in }
.doc-cover { page: doc-cover; break-after: page; min-height: ${points(textHeight)}; display: flex; flex-direction: column; justify-content: center; align-items: flex-start; gap: 10pt }
.doc-cover-logo { max-height: 72pt; max-width: 40%; margin-bottom: 24pt }
.doc .doc-cover-title { margin: 0; font: 700 30pt/1.15 var(--doc-sans); letter-spacing: -0.01em }
.doc-cover p { margin: 0; color: ${MUTED}; font: 12pt/1.4 var(--doc-sans) }
.doc-cover .doc-cover-subtitle { font-size: 16pt; line-height: 1.3 }
.doc-cover .doc-cover-author { margin-top: 36pt }
p, li, dd { orphans: 3; widows: 3 }
p { margin: 0 0 0.7em${hyphenate ? '; -webkit-hyphens: auto; hyphens: auto' : ''} }
h1, h2, h3, h4, h5, h6 { color: ${HEADING}; font-family: var(--doc-sans); line-height: 1.25; break-after: avoid; break-inside: avoid; -webkit-hyphens: manual; hyphens: manual }
h1 { font-size: ${em(1.8)}; margin: 1.2em 0 0.5em }
h2 { font-size: ${em(1.45)}; margin: 1.1em 0 0.45em }
h3 { font-size: ${em(1.2)}; margin: 1em 0 0.4em }
h4, h5, h6 { font-size: ${em(1.05)}; margin: 0.9em 0 0.35em }
.doc-heading-number { color: ${FAINT}; margin-inline-end: 0.35em }
a { color: ${LINK}; text-decoration: none }
code { font: 0.88em var(--doc-mono); background: ${color('code-bg', '#f3f4f6')}; border-radius: 3px }
.doc-code { margin: 0 0 1em; padding: 8pt 10pt; font: 0.82em/1.45 var(--doc-mono); background: ${color('code-bg', '#f6f8fa')}; border: 1px solid ${CELL_RULE}; border-radius: 4px; white-space: pre-wrap; overflow-wrap: anywhere; text-align: left; break-inside: avoid }
.doc-code code { font: inherit; background: none }
blockquote { margin: 0 0 0.8em; padding-inline-start: 1em; border-inline-start: 3px solid ${RULE}; color: ${MUTED}; break-inside: avoid }
${COMMON_CSS}
hr { border: 0; border-top: 1px solid ${RULE}; margin: 1.2em 0 }
.doc-table-wrap { margin-bottom: 1em; break-inside: avoid }
table { width: 100%; border-collapse: collapse; font-size: 0.92em }
thead { display: table-header-group }
tr { break-inside: avoid }
th, td { padding: 4pt 6pt; text-align: start; vertical-align: top; border-bottom: 1px solid ${CELL_RULE} }
.doc-long-words { overflow-wrap: anywhere }
th { font-family: var(--doc-sans); font-weight: 600; border-bottom: 1.5px solid ${HEADING} }
.doc-caption { font: 0.9em/1.4 var(--doc-sans); color: ${MUTED}; break-after: avoid }
.doc-caption-label { color: ${HEADING}; font-weight: 600 }
caption { caption-side: top; text-align: start; margin-bottom: 4pt }
.doc-figure { margin: 0 0 1em; text-align: center; break-inside: avoid }
.doc-figure img { max-width: 100%; max-height: ${points(textHeight * 0.7)} }
figcaption { margin-top: 4pt }
.doc-image-missing { padding: 16pt; border: 1px dashed ${RULE}; color: ${FAINT}; overflow-wrap: anywhere }
.doc-inline-img { max-height: 1.2em; vertical-align: middle }
.doc-picture .doc-inline-img { max-width: 100%; max-height: ${points(CELL_PICTURE.height)} }
.doc-math-display { display: block; margin: 0.6em 0 0.9em; text-align: center; break-inside: avoid; overflow-x: auto }
.doc-math-display math { font-size: 1.15em }
.doc-math-tex { color: ${DANGER} }
ul.doc-task-list { padding-inline-start: 0.2em }
.doc-task-box { display: inline-block; width: 0.8em; height: 0.8em; margin-inline-end: 0.45em; border: 1.2px solid ${BOX}; border-radius: 2px }
.doc-task-box.is-checked { background: ${BOX} }
.doc-xref-missing, .doc-cite-missing { color: ${DANGER}; font-weight: 600 }
.doc-toc-title { font-size: ${em(1.45)} }
.doc-toc li { margin: 0.2em 0 }
.doc-toc a { display: flex; color: ${TEXT} }
.doc-toc a::after { content: target-counter(attr(href url), page) }
.doc-toc .toc-text { flex: 1 }
.doc-toc .toc-l1 { font-weight: 600 }
.doc-ref { padding-inline-start: 2em; text-indent: -2em }
.doc-notes { font-size: 0.9em }
.doc-note-back { margin-inline-start: 0.3em }
.${PAGE_BREAK_CLASS} { break-after: page; height: 0 }
@media print {
.orvek-with-heading { break-inside: avoid }
.orvek-heading-room { height: 4.5em; margin-bottom: -4.5em }
/* Else they may fill a page of their own. */
.doc-section > :last-child, .doc-notes > li:last-child { margin-bottom: 0 }
}
@media screen {
.doc { max-width: ${points(textWidth)}; margin: 0 auto; padding: 48px 24px }
.doc-section + .doc-section { margin-top: 32px; padding-top: 32px; border-top: 1px dashed ${RULE} }
.doc-cover { min-height: 60vh; margin-bottom: 32px; border-bottom: 1px dashed ${RULE} }
.${PAGE_BREAK_CLASS} { margin: 24px 0; border-top: 1px dashed ${RULE} }
.doc-long-words { min-width: 6em }
}`
}
