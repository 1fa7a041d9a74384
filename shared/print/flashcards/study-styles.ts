// Each rule stands inside the layout's own element, since it may be part of a larger page.

export const STUDY_STYLES = `.print-flashcards {
  .deck-header { margin-bottom: 16px; }
  .deck-title { margin: 0; }
  .deck-meta { margin: 2px 0 0; color: #64748b; font-size: 9.5pt; }
  /* Where a page ends, the engine cuts through the cells of a grid and the rows of a table, but through none of these. */
  .card-cell { display: inline-block; width: calc(50% - 6px); margin-bottom: 12px; vertical-align: top; border: 1px solid #cbd5e1; border-radius: 8px; overflow: hidden; }
  .card-cell:nth-child(even) { margin-inline-start: 12px; }
  .face-image { display: block; max-width: 100%; max-height: 1.6in; margin: 0 auto 6px; }
  .card-front, .card-back, .card-back-content { padding: 10px 12px; }
  .card-front { font-weight: 600; }
  .card-number, .card-back-header { color: #64748b; font-size: 8.5pt; font-weight: 400; }
  .card-back { border-top: 1px dashed #cbd5e1; }
  .card-back-header { padding: 8px 12px 0; }
  .answer-blank { height: 1.1in; border-top: 1px dashed #cbd5e1; }
  .page-break { break-before: page; }
  .instructions { margin-bottom: 12px; padding: 8px 12px; border-radius: 8px; background: #eff6ff; font-size: 9.5pt; }
  .fold-hint { margin-top: 8px; color: #64748b; font-size: 8.5pt; text-align: center; }
  .cut-cards .card-cell { position: relative; width: 50%; margin: 0; border: 1px dashed #64748b; border-radius: 0; }
  .card-number-badge { position: absolute; top: 6px; inset-inline-end: 8px; color: #64748b; font-size: 8pt; }
  .card-inner { display: grid; grid-template-rows: repeat(2, minmax(1.8in, auto)); }
  .card-face { display: flex; flex-direction: column; justify-content: center; min-height: 0; padding: 12px 14px; overflow: hidden; text-align: center; }
  .card-front-face { background: #eff6ff; color: #1d4ed8; font-weight: 600; }
  .card-back-face { border-top: 1px dashed #cbd5e1; }
  .card-side-label { margin-bottom: 6px; color: #64748b; font-size: 7.5pt; font-weight: 400; text-transform: uppercase; }
  .long { font-size: 9.5pt; }
  .xlong { font-size: 8pt; line-height: 1.35; }
  .study-number { color: #64748b; }
  .study-table, .study-table :is(thead, tbody) { display: block; }
  .study-table tr { display: flex; break-inside: avoid; }
  .study-table :is(td, th) { flex: 1 1 50%; min-width: 0; }
}
@media print {
  .print-flashcards :is(.card-front-face, .instructions) { -webkit-print-color-adjust: exact; print-color-adjust: exact; }
}`
