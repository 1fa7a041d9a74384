/*
 * Bundles a small export for each kind of page and reports how many heavy modules come along with
 * it.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

/**
 * The lookaheads spare `print/flashcards/print-meta` and `print/page/print-host`; other paths
 * under those two folders count as heavy.
 */
const isHeavy = (path: string) =>
  /katex|parse5|mathjax|print\/(?:flashcards\/(?!print-meta)|page\/(?!print-host))/.test(path)

for (const [what, names, module] of [
  ['opens print options', 'PrintOptionsDialog, usePrintTrigger', 'options'],
  ['can be printed', 'PrintViewHost', 'view'],
  ['offers flashcards for print', 'FLASHCARDS_PRINT_META', 'flashcards/print-meta'],
  ['confines styles', 'sanitizeCss', 'safe-html/site-css/sanitize-css'],
] as const) {
  benchmark(`A page that ${what}`, async (row) => {
    const { modules } = await bundleOf(`export { ${names} } from '@quendal/print/${module}'`)
    row('modules of printers, typesetters and readers of HTML it loads', modules.filter(isHeavy).length, 0)
  })
}
