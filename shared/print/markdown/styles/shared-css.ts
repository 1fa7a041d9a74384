import { HIGHLIGHT_COLOR } from '../../document/colors'
import { colorsOf, DOCUMENT_TOKENS, PRINTS_ITS_BACKGROUND, SYSTEM_FONT } from './tokens'

const color = colorsOf(DOCUMENT_TOKENS)

/** A page may carry these sheets among other things, whose looks are its own affair. */
const CONVERTED = ':is(.orvek-content-container, .content)'

/** Types whose frame already names what their code is. */
const NAMED_BY_PANEL = ['html', 'react', 'svg', 'mermaid', 'diff', 'iframe']
  .map((type) => `[data-artifact-type="${type}"]`)
  .join(', ')

/** The more columns a table has, the smaller it is set: paper can't be scrolled, and the page shows what it will hold. */
const manyColumns = (columns: number, fontSize: string, padding: string, more = 'overflow-wrap: anywhere;') => `
${CONVERTED} table:has(tr > :nth-child(${columns})) { font-size: ${fontSize}; }
${CONVERTED} table:has(tr > :nth-child(${columns})) :is(th, td) { padding: ${padding}; font-size: inherit; ${more} }`

export const MARKDOWN_SHARED_CSS = `
.orvek-page-break { position: relative; height: 0; margin: 2.75rem 0; border-top: 2px dashed ${color('border-muted')}; }
.orvek-page-break::after { content: attr(data-label); position: absolute; left: 50%; top: -1px; padding: 0 0.75rem; background: ${color('bg')}; color: ${color('fg-subtle')}; font: 600 10px/1 ${SYSTEM_FONT}; letter-spacing: 0.12em; text-transform: uppercase; white-space: nowrap; transform: translate(-50%, -50%); }
.print-footnote-ref { font-size: 0.75em; line-height: 0; }
.print-footnote-ref a { color: inherit; text-decoration: none; }
.print-footnotes { margin-top: 2em; color: ${color('fg-subtle')}; font-size: 0.9em; break-inside: avoid; }
.print-footnotes > hr { width: 33%; margin: 0 0 1em; border: 0; border-top: 1px solid ${color('border-muted')}; }
.print-footnotes > ol { margin: 0; padding-inline-start: 1.6em; }
.print-footnotes p { margin: 0 0 0.4em; }
.orvek-artifact { margin: 1.5em 0; border: 1px solid ${color('border')}; border-radius: 8px; }
.orvek-artifact-header { display: flex; align-items: baseline; gap: 0.75em; padding: 0.6em 1em; border-bottom: 1px solid ${color('border')}; border-radius: 8px 8px 0 0; background: ${color('surface')}; font-family: ${SYSTEM_FONT}; }
.orvek-artifact-kind { color: ${color('accent')}; font-size: 0.72em; font-weight: 700; letter-spacing: 0.06em; text-transform: uppercase; }
.orvek-artifact-title { color: ${color('fg')}; font-weight: 600; }
.orvek-artifact-body { padding: 1em; }
.orvek-artifact-body > :first-child { margin-top: 0; }
.orvek-artifact-body > :last-child { margin-bottom: 0; }
.orvek-artifact:is(${NAMED_BY_PANEL}) .code-lang { display: none; }
.orvek-artifact-empty { color: ${color('fg-subtle')}; font-style: italic; }
.orvek-print-notice { margin: 1em 0; padding: 10px 12px; border: 1px dashed ${color('border-muted')}; border-radius: 6px; color: ${color('fg-subtle')}; font-style: italic; }
${CONVERTED} blockquote > :last-child { margin-bottom: 0; }
.orvek-task-item { list-style: none; }
${CONVERTED} .orvek-task-item::before { content: none; }
.orvek-task-box { position: relative; display: inline-block; width: 0.9em; height: 0.9em; margin-inline: -1.4em 0.5em; border: 1.5px solid ${color('fg-muted')}; border-radius: 3px; vertical-align: -0.1em; }
.orvek-task-box.is-checked::before { content: "\\2713"; position: absolute; inset: 0; color: ${color('fg')}; font: 700 0.85em/0.85em ${SYSTEM_FONT}; text-align: center; }
.orvek-address { word-break: break-all; }
${CONVERTED} :is(.katex, code) { direction: ltr; unicode-bidi: isolate; }
/* A fraction would else touch one in the next line. */
${CONVERTED} .katex > .katex-html > .base { margin-block: 0.15em; }
.orvek-mark { background: ${HIGHLIGHT_COLOR}; ${PRINTS_ITS_BACKGROUND} }
${CONVERTED} del { color: ${color('fg-muted')}; text-decoration: line-through; }
${CONVERTED} hr.orvek-hr-accent { height: 2px; border: 0; background: ${color('accent')}; opacity: 0.6; }
${CONVERTED} hr.orvek-hr-heavy { height: 4px; border: 0; background: ${color('accent')}; }
.orvek-fence-picture, .orvek-print-image { margin: 1.5em 0; text-align: center; }
.orvek-fence-picture img, .orvek-print-image img { max-width: 100%; height: auto; }
:is(.orvek-fence-picture, .orvek-print-image) figcaption { margin-top: 0.4em; color: ${color('fg-subtle')}; font: 9.5pt/1.4 ${SYSTEM_FONT}; }
.orvek-flashcards-print { margin: 1em 0; }
.orvek-fc { display: grid; grid-template-columns: 1fr 1fr; margin-bottom: 0.6em; border: 1px solid ${color('border-muted')}; border-radius: 6px; }
.orvek-fc-front, .orvek-fc-back { padding: 0.7em 0.9em; }
.orvek-fc-front { position: relative; padding-left: 2.4em; border-right: 1px dashed ${color('border-muted')}; font-weight: 700; }
.orvek-fc-num { position: absolute; left: 0.9em; color: ${color('fg-subtle')}; font-size: 0.85em; font-weight: 400; }
${manyColumns(6, '9.5pt', '5px 8px', '')}${manyColumns(9, '8pt', '3px 5px')}${manyColumns(17, '6pt', '2px 3px')}${manyColumns(33, '4pt', '1px')}
@media print {
  .orvek-page-break { height: 0; margin: 0; border: 0; break-after: page; }
  .orvek-page-break::after { content: none; }
  .orvek-page-break + *, .orvek-page-break + .orvek-with-heading > :first-child { margin-top: 0; }
  /* Else an empty page would come out. */
  .orvek-page-break:last-child, .orvek-page-break:has(+ .orvek-page-break) { break-after: auto; }
  ${CONVERTED} thead { display: table-header-group; }
  ${CONVERTED} :is(tr, img, figure, .orvek-fc, .orvek-task-item) { break-inside: avoid; }
  ${CONVERTED} :is(h1, h2, h3, h4, h5, h6, .orvek-artifact-header) { break-inside: avoid; break-after: avoid; }
  .orvek-with-heading { break-inside: avoid; }
  /* The block below takes the room back. */
  .orvek-heading-room { height: 4.5em; margin-bottom: -4.5em; }
  ${CONVERTED} pre { overflow: visible; white-space: pre-wrap; overflow-wrap: anywhere; }
  ${CONVERTED} .code-block-wrapper { overflow: visible; }
  ${CONVERTED} img { max-width: 100%; }
  ${CONVERTED} :is(.orvek-fence-picture, .orvek-print-image) img { display: block; width: auto; max-height: 8.25in; margin: 0 auto; object-fit: contain; }
  /* With the header of its frame it has to fit on short paper. */
  ${CONVERTED} .orvek-artifact :is(.orvek-fence-picture, .orvek-print-image) img { max-height: 7in; }
  ${CONVERTED} :is(.orvek-fence-picture, .orvek-print-image, .orvek-artifact:has(.orvek-fence-picture, .orvek-print-image)) { break-inside: avoid; }
  ${CONVERTED} :is(.orvek-artifact-header, .orvek-task-box) { ${PRINTS_ITS_BACKGROUND} }
  ${CONVERTED} .katex-display { break-inside: avoid; }
  ${CONVERTED} .orvek-whole { white-space: nowrap; }
  /* An address may be broken anywhere, so its column would be left a few letters. */
  ${CONVERTED} td:has(.orvek-link, .orvek-address) { min-width: 6em; }
  ${CONVERTED} .katex-display > .katex { white-space: normal; }
  .orvek-link[href^="http"]::after { content: " (" attr(href) ")"; color: ${color('fg-subtle')}; font-size: 0.85em; word-break: break-all; }
  .orvek-link:is(.orvek-short-address, :has(> .orvek-address, > img))::after { content: none; }
}
`.trim()
