import { colorsOf, DOCUMENT_TOKENS, PRINTS_ITS_BACKGROUND, SYSTEM_FONT, tokensCss } from './tokens'

const color = colorsOf(DOCUMENT_TOKENS)
const CODE_FONT = "'Monaco', 'Menlo', 'Ubuntu Mono', monospace"

export const MARKDOWN_DOCUMENT_TOKENS_CSS = tokensCss(DOCUMENT_TOKENS)

/** Knows only the skin's own classes, so that any page can carry it. */
export const MARKDOWN_DOCUMENT_CSS = `
.orvek-content-container { max-width: 800px; margin: 0 auto; padding: 2rem; background: ${color('bg')}; color: ${color('fg')}; font-family: ${SYSTEM_FONT}; line-height: 1.6; overflow-wrap: break-word; }
.orvek-content-container > :first-child, .orvek-with-heading:first-child > :first-child { margin-top: 0; }
.orvek-h1 { margin: 2rem 0 1.5rem; color: ${color('fg')}; font-size: 2.5rem; font-weight: 700; line-height: 1.2; }
.orvek-h2 { margin: 3rem 0 1rem; padding-bottom: 0.5rem; border-bottom: 2px solid ${color('border-strong')}; color: ${color('heading')}; font-size: 1.8rem; font-weight: 600; line-height: 1.3; }
.orvek-h3, .orvek-h4, .orvek-h5, .orvek-h6 { margin: 2rem 0 0.75rem; color: ${color('heading-sub')}; font-weight: 600; line-height: 1.4; }
.orvek-h3 { font-size: 1.3rem; }
.orvek-h4 { font-size: 1.1rem; }
.orvek-h5 { font-size: 1rem; }
.orvek-h6 { font-size: 0.9rem; }
.orvek-intro { margin: 0 0 2rem; padding: 1rem 1.25rem; border-inline-start: 4px solid ${color('border-muted')}; border-radius: 0 8px 8px 0; background: ${color('surface')}; color: ${color('fg-muted')}; font-size: 1.1rem; }
.orvek-paragraph { margin: 0 0 1.5rem; color: ${color('fg-muted')}; font-size: 1rem; text-align: justify; }
.orvek-strong { color: ${color('heading')}; font-weight: 600; }
.orvek-em { color: ${color('heading')}; font-style: italic; }
.orvek-link { color: ${color('link-fg')}; text-decoration: underline; text-decoration-color: ${color('link-underline')}; text-underline-offset: 3px; overflow-wrap: anywhere; }
.orvek-link:hover { color: ${color('link-hover-fg')}; text-decoration-color: currentColor; }
.orvek-list { margin: 0 0 1.5rem; padding-inline-start: 1.5rem; color: ${color('fg-muted')}; }
.orvek-bullet-list { list-style: none; }
.orvek-numbered-list { list-style: decimal; }
.orvek-nested-list { margin: 0.75rem 0 0; }
.orvek-list-item { position: relative; margin-bottom: 1rem; }
.orvek-list-item > .orvek-paragraph { margin: 0.5rem 0 0; }
.orvek-bullet-list > .orvek-list-item::before { content: "•"; position: absolute; inset-inline-start: -1.1rem; top: -0.15rem; color: ${color('fg-subtle')}; font-size: 1.2rem; font-weight: 700; }
.orvek-inline-code { padding: 0.15em 0.4em; border-radius: 4px; background: ${color('code-bg')}; color: ${color('code-fg')}; font-family: ${CODE_FONT}; font-size: 0.875rem; }
.orvek-code-block { margin: 0 0 1.5rem; padding: 1rem 1.25rem; border: 1px solid ${color('border')}; border-radius: 8px; background: ${color('code-block-bg')}; overflow-x: auto; }
.orvek-code { color: ${color('code-block-fg')}; font-family: ${CODE_FONT}; font-size: 0.875rem; line-height: 1.5; }
.orvek-blockquote { margin: 0 0 1rem; padding-block: 0.25rem; padding-inline-start: 1.25rem; border-inline-start: 4px solid ${color('border')}; color: ${color('quote-fg')}; font-style: italic; }
.orvek-hr { margin: 2.5rem 0; border: 0; border-top: 1px solid ${color('border')}; }
.orvek-image { display: block; max-width: 100%; height: auto; margin: 1.5rem auto; border-radius: 8px; box-shadow: 0 2px 8px ${color('shadow')}; }
:is(p, a, li, td, th) > .orvek-image { display: inline-block; margin: 0; vertical-align: middle; }
.orvek-table { width: 100%; margin: 0 0 1.5rem; border-collapse: collapse; background: ${color('bg')}; color: ${color('table-fg')}; }
.orvek-table-header, .orvek-table-cell { padding: 0.75rem; border: 1px solid ${color('border')}; vertical-align: top; }
.orvek-table-header { background: ${color('surface')}; font-weight: 600; text-align: start; }
.orvek-table-body > .orvek-table-row:nth-child(even) { background: ${color('surface')}; }
.orvek-faq-item { margin: 0 0 2rem; padding: 1.25rem 1.5rem; border-left: 4px solid ${color('border-muted')}; border-radius: 0 8px 8px 0; background: ${color('surface')}; }
.orvek-faq-question { margin-bottom: 0.5rem; color: ${color('heading')}; font-size: 1.2rem; font-weight: 600; }
.orvek-faq-answer { color: ${color('fg-muted')}; }
.orvek-flashcards-container { display: grid; gap: 1.5rem; margin: 0 0 2rem; }
.orvek-flashcard { position: relative; height: 200px; perspective: 1000px; }
.orvek-flashcard-input { position: absolute; opacity: 0; }
.orvek-flashcard-label { position: absolute; inset: 0; z-index: 1; border-radius: 12px; cursor: pointer; }
.orvek-flashcard-input:focus-visible + .orvek-flashcard-label { outline: 3px solid ${color('accent')}; outline-offset: 3px; }
.orvek-flashcard-inner { position: relative; height: 100%; transform-style: preserve-3d; transition: transform 0.6s; }
.orvek-flashcard-input:checked ~ .orvek-flashcard-inner { transform: rotateY(180deg); }
.orvek-flashcard-front, .orvek-flashcard-back { position: absolute; inset: 0; display: flex; align-items: center; justify-content: center; padding: 1.5rem; border-radius: 12px; box-shadow: 0 4px 12px ${color('shadow')}; color: #fff; backface-visibility: hidden; -webkit-backface-visibility: hidden; }
.orvek-flashcard:hover :is(.orvek-flashcard-front, .orvek-flashcard-back) { box-shadow: 0 8px 24px ${color('shadow-strong')}; }
.orvek-flashcard-front { background: linear-gradient(135deg, ${color('accent')}, ${color('accent-2')}); }
.orvek-flashcard-back { background: linear-gradient(135deg, ${color('success')}, ${color('success-2')}); transform: rotateY(180deg); }
.orvek-flashcard-content { max-height: 100%; overflow: auto; font-size: 1.3rem; line-height: 1.8; text-align: center; }
.orvek-flashcard-indicator { position: absolute; right: 1rem; bottom: 0.75rem; font-size: 0.7rem; letter-spacing: 0.05em; }
@media (prefers-reduced-motion: reduce) { .orvek-flashcard-inner { transition: none; } }
@media screen and (max-width: 767px) {
  .orvek-content-container { padding: 1rem; }
  .orvek-h1 { font-size: 2rem; }
  .orvek-h2 { font-size: 1.5rem; }
  .orvek-paragraph { text-align: start; }
  .orvek-table-header, .orvek-table-cell { padding: 0.5rem; }
  .orvek-code-block { padding: 0.75rem; }
  .orvek-flashcard { height: 180px; }
}
@media screen and (max-width: 479px) {
  .orvek-content-container { padding: 0.75rem; }
  .orvek-h1 { font-size: 1.75rem; }
  .orvek-flashcard { height: 160px; }
}
@media print {
  .orvek-content-container { max-width: none; padding: 0; }
  .orvek-h1, .orvek-h2, .orvek-h3, .orvek-h4, .orvek-h5, .orvek-h6 { break-after: avoid; }
  .orvek-paragraph, .orvek-intro { orphans: 3; widows: 3; }
  .orvek-table, .orvek-code-block, .orvek-blockquote, .orvek-list-item, .orvek-image, .orvek-faq-item, .orvek-flashcard { break-inside: avoid; }
  .orvek-table-header, .orvek-code-block, .orvek-blockquote, .orvek-flashcard-front, .orvek-flashcard-back { ${PRINTS_ITS_BACKGROUND} }
  .orvek-link { text-decoration: underline; }
  /* It would fall on the foot of the page before. */
  .orvek-image { box-shadow: none; }
  /* Nobody turns a card on paper, so both sides stand next to each other. */
  .orvek-flashcard { height: auto; }
  .orvek-flashcard-inner { display: grid; grid-template-columns: 1fr 1fr; height: auto; min-height: 120px; transform: none !important; }
  .orvek-flashcard-front, .orvek-flashcard-back { position: static; transform: none; box-shadow: none; backface-visibility: visible; -webkit-backface-visibility: visible; }
  .orvek-flashcard-front { border-radius: 12px 0 0 12px; }
  .orvek-flashcard-back { border-radius: 0 12px 12px 0; }
  .orvek-flashcard-content { font-size: 1rem; line-height: 1.5; }
  .orvek-flashcard-indicator { display: none; }
}
`.trim()
