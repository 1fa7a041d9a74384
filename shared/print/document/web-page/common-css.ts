import { CALLOUT_COLORS, HIGHLIGHT_COLOR } from '../colors'

/** The cells of rows with five or more. */
const OF_WIDE_TABLES = 'tr > :first-child:nth-last-child(n+5), tr > :first-child:nth-last-child(n+5) ~ *'

/** The look that the web page and the book share. */
export const COMMON_CSS = [
  `.doc-highlight { background: ${HIGHLIGHT_COLOR} }`,
  '.doc-callout { color: inherit }',
  // On a phone the last columns would be out of sight.
  `@media (max-width: 32em) { ${OF_WIDE_TABLES} { font-size: 0.8em; padding-inline: 0.2em } }`,
  '@media screen { .doc-table-wrap { overflow-x: auto } }',
  '.doc-task { list-style: none }',
  // Between tasks, other items keep their bullets, which need room.
  'ul.doc-task-list > li:not(.doc-task) { margin-inline-start: 1.25em }',
  // The tick of a done task: two sides of a small box that stands on its corner.
  '.doc-task-box.is-checked::after { content: ""; display: block; width: 0.2em; height: 0.42em; margin: 0.06em auto 0; border: solid #fff; border-width: 0 0.12em 0.12em 0; transform: rotate(45deg) }',
  // The way back stands behind the last words of its note.
  '.doc-notes > li { margin-bottom: 0.7em }',
  '.doc-notes > li > p:nth-last-child(2) { display: inline }',
  'nav ol { list-style: none; margin: 0; padding: 0 }',
  ...[2, 3, 4, 5, 6].map(
    (level) => `nav .toc-l${level} { padding-inline-start: ${Math.round((level - 1) * 12) / 10}em }`,
  ),
  ...Object.entries(CALLOUT_COLORS).map(([type, color]) => `.doc-callout-${type} { border-color: ${color} }`),
].join('\n')
