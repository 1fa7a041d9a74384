// The sizes are those of the paper, so that a sheet is cut where its cards end.

export const SHARED_SHEET_STYLES = `* { box-sizing: border-box; margin: 0; padding: 0; }
body { background: #fff; color: #111; font: 16pt/1.35 system-ui, "Noto Sans", sans-serif; overflow-wrap: anywhere; }
ul { padding-inline-start: 1.2em; }
.screen-only { display: flex; flex-wrap: wrap; align-items: center; gap: 10px; padding: 14px 18px; font-size: 13px; }
.screen-only button { padding: 8px 16px; border: 1px solid #d1d5db; border-radius: 8px; background: #f3f4f6; font: inherit; }
.printer-settings { padding: 8px 12px; border: 1px solid #f59e0b; border-radius: 8px; background: #fffbeb; }
.printer-settings ul { padding: 0; list-style: none; }
.page, .page-6up, .avery-page { position: relative; overflow: hidden; break-after: page; break-inside: avoid; }
:is(.page, .page-6up, .avery-page):last-of-type { break-after: auto; }
.cell, .cell-6, .avery-card { position: relative; min-width: 0; min-height: 0; overflow: hidden; padding: 0.3in; }
.card-face { height: 100%; }
.card-text, .avery-text-wrap { display: flex; align-items: center; justify-content: center; width: 100%; height: 100%; overflow: hidden; }
.card-text-inner, .avery-text { max-width: 100%; text-align: center; }
.card-list, .multiline { text-align: start; }
.card-num, .side-label, .avery-card-num, .avery-side-label { position: absolute; top: 0.12in; color: #666; font-size: 8pt; }
.card-num, .avery-card-num { inset-inline-start: 0.15in; }
.side-label, .avery-side-label { inset-inline-end: 0.15in; }
[class^="tick-"], [class^="cut-line-"] { position: absolute; z-index: 1; }
[class^="tick-h"] { width: 0.15in; border-top: 1px solid #555; }
[class^="tick-v"] { left: 50%; height: 0.15in; border-left: 1px solid #555; }
[class$="-left"] { left: 0; }
[class$="-right"] { right: 0; }
.tick-v-top { top: 0; }
.tick-v-bottom { bottom: 0; }
[class^="cut-line-h"] { inset-inline: 0; border-top: 1px dashed #999; }
.cut-line-v { inset-block: 0; left: 50%; border-left: 1px dashed #999; }
@media screen {
  .page, .page-6up, .avery-page { margin: 0 auto 16px; outline: 1px solid #d1d5db; }
  .cell, .cell-6, .avery-card { outline: 1px dotted #d1d5db; }
}
@media print { .screen-only { display: none; } }`

/**
 * With no page margin the sheet is exactly the paper, 11 by 8.5 inches, and its four cells measure
 * 5.5 by 4.25 inches each. The marks at 50% meet the line between the rows only while both rows
 * are equal. The shared rules help with that: cells have no minimum height and hide what
 * overflows, so a long text cannot stretch its row.
 */
export const LANDSCAPE_STYLES = `@page { size: letter landscape; margin: 0; }
.page { display: grid; grid-template: 1fr 1fr / 1fr 1fr; width: 11in; height: 8.5in; }
.tick-h-left, .tick-h-right, .cut-line-h { top: 50%; }`

/**
 * Three rows share 11 inches, about 3.67 inches each, so the cuts lie at one third and two thirds
 * of the height. A change in the number of rows needs new percentages here and matching marks in
 * the page.
 */
export const SIX_UP_STYLES = `@page { size: letter portrait; margin: 0; }
.page-6up { display: grid; grid-template: 1fr 1fr 1fr / 1fr 1fr; width: 8.5in; height: 11in; }
.tick-h-1-left, .tick-h-1-right, .cut-line-h-1 { top: 33.333%; }
.tick-h-2-left, .tick-h-2-right, .cut-line-h-2 { top: 66.667%; }`

/**
 * The padding leaves exactly the room for three cards: 8.5 less twice 1.75 is 5 inches across, and
 * 11 less twice 1 is 9 inches down, or three times 3. This relies on the shared border-box rule,
 * without which the padding would be added to the size of the paper. Padding and card size have to
 * change together.
 */
export const AVERY_STYLES = `@page { size: letter portrait; margin: 0; }
.avery-page { width: 8.5in; height: 11in; padding: 1in 1.75in; }
.avery-card { width: 5in; height: 3in; }`
