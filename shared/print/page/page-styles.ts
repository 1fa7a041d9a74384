/** How print pages look, on screen and on paper. Paper is white in the dark too. */
export const PAGE_STYLES = `*, *::before, *::after { box-sizing: border-box; margin: 0; padding: 0; }
body {
  max-width: 860px; margin: 0 auto; padding: 28px 36px; background: #fff; color: #1a1a1a;
  font: 11pt/1.6 -apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, Cantarell, "Noto Sans", sans-serif;
  overflow-wrap: break-word;
}
.print-actions { display: flex; gap: 10px; margin-bottom: 24px; padding-bottom: 18px; border-bottom: 2px solid #e5e7eb; }
.print-btn { padding: 8px 20px; border: 0; border-radius: 8px; font-family: inherit; font-size: 13px; font-weight: 600; cursor: pointer; }
.print-btn-primary { background: #2563eb; color: #fff; }
.print-btn-secondary { background: #f3f4f6; color: #374151; border: 1px solid #d1d5db; }
h1, h2, h3 { margin: 1.2em 0 0.5em; line-height: 1.3; break-after: avoid; }
h1 { font-size: 22pt; font-weight: 700; }
h2 { font-size: 16pt; font-weight: 700; padding-bottom: 0.2em; border-bottom: 1px solid #e5e7eb; }
h3 { font-size: 13pt; font-weight: 600; }
.content > :first-child { margin-top: 0; }
p { margin: 0.7em 0; }
ul, ol { margin: 0.7em 0; padding-inline-start: 1.8em; }
img, svg { max-width: 100%; }
table { width: 100%; margin: 1em 0; border-collapse: collapse; font-size: 10pt; }
th { padding: 7px 12px; background: #1e293b; color: #f8fafc; text-align: start; }
td { padding: 6px 12px; border: 1px solid #e2e8f0; vertical-align: top; }
tr:nth-child(even) td { background: #f8fafc; }
@page { margin: 15mm; }
@media print {
  body { max-width: none; padding: 0; }
  .print-actions { display: none; }
  th { -webkit-print-color-adjust: exact; print-color-adjust: exact; }
  tr, img { break-inside: avoid; }
}`
