// React keeps one copy of each sheet in a page, whatever number of texts have the look. A page without such a text has none.

import type { ReactNode } from 'react'

/**
 * React knows a sheet by its `href`, so this text has to be the same for all uses; a value put in
 * per text would be lost after the first. The nested rules need the attribute of `CompactLook`
 * around them. An h3 is as large as the body, 0.875rem, and stands out by weight and margin. Code
 * in a line has 11px, in a `pre` 12px.
 */
const COMPACT = `
[data-rc-density="compact"] {
  min-width: 0;
  font-size: 0.875rem;
  line-height: 1.5;
  overflow-wrap: anywhere;

  .math-content-wrapper {
    :is(p, ul, ol, blockquote, table) { margin-block: 0.375rem; font-size: inherit; line-height: 1.5; }
    li { margin-top: 0.125rem; }
    blockquote > :first-child { margin-top: 0; }
    blockquote > :last-child { margin-bottom: 0; }
    hr { margin-block: 0.5rem; }
    :is(h1, h2, h3, h4, h5, h6) { margin: 0.75rem 0 0.25rem; font-weight: 600; line-height: 1.35; }
    h1 { font-size: 1rem; }
    h2 { padding-bottom: 0.125rem; border-bottom: 1px solid var(--color-border); font-size: 0.9375rem; }
    h3 { font-size: 0.875rem; }
    h4 { font-size: 0.8125rem; }
    :is(h5, h6) { font-size: 0.6875rem; letter-spacing: 0.04em; text-transform: uppercase; }
    > :first-child { margin-top: 0; }
    > :last-child { margin-bottom: 0; }
    code { font-size: 11px; }
    pre, pre code { font-size: 12px; }
    table { font-size: 0.75rem; }
  }
}`

/**
 * The box sets its own font size, so `70ch` is measured in the larger letters. Paragraph gaps
 * follow the text: 1.25em of 1.125rem is about 1.41rem. They lie below only, which is why just a
 * leading h1 or h2 must lose its top margin; a leading h3 keeps its 2rem. With both looks this box
 * stands inside the compact one, and rules of equal specificity are settled by the order of the
 * sheets.
 */
const READING = `
[data-rc-variant="reading"] {
  max-width: 70ch;
  margin-inline: auto;
  font-size: 1.125rem;
  line-height: 1.75;

  .math-content-wrapper {
    :is(p, ul, ol) { margin-block: 0 1.25em; font-size: inherit; line-height: 1.75; }
    li { margin-top: 0.5em; line-height: 1.75; }
    li > :is(p, ul, ol) { margin-bottom: 0.5em; }
    blockquote { margin-block: 1.5em; line-height: 1.75; }
    blockquote > :last-child { margin-bottom: 0; }
    hr { margin-block: 2.5em; }
    :is(h1, h2, h3, h4) { font-weight: 700; line-height: 1.25; }
    h1 { margin: 3rem 0 1.25rem; font-size: 2rem; }
    h2 { margin: 2.5rem 0 1rem; font-size: 1.625rem; }
    h3 { margin: 2rem 0 0.75rem; font-size: 1.375rem; }
    h4 { margin: 1.75rem 0 0.5rem; font-size: 1.125rem; }
    > :is(h1, h2):first-child { margin-top: 0; }
    table { font-size: 1rem; }
  }
}`

/** For narrow places. */
export const CompactLook = ({ children }: { children: ReactNode }) => (
  <div data-rc-density="compact">
    <style href="rich-content-compact" precedence="default">
      {COMPACT}
    </style>
    {children}
  </div>
)

/** For long texts. */
export const ReadingLook = ({ children }: { children: ReactNode }) => (
  <div data-rc-variant="reading">
    <style href="rich-content-reading" precedence="default">
      {READING}
    </style>
    {children}
  </div>
)
