/*
 * Counts work instead of time: how often KaTeX typesets while one text is listed and then
 * converted, and how many modules of a typesetter a single import pulls into the bundle.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import katex from 'katex'
import { vi } from 'vitest'
import { markdownToHtml } from './converter/convert'
import { listPrintBlocks } from './print-blocks'

benchmark('Printed markdown: formulas', (row) => {
  const typeset = vi.spyOn(katex, 'renderToString')
  const markdown = '$x^2$ and $x^2$\n\n```chart\n```'
  listPrintBlocks(markdown)
  row('typeset while the blocks are listed', typeset.mock.calls.length, 0)
  markdownToHtml(markdown)
  // The spy isn't reset in between, so this count holds the calls of the listing too.
  row('typeset in all, for one that stands there twice', typeset.mock.calls.length, 1)
})

benchmark('Printed markdown: what one import brings along', async (row) => {
  // Bundles the code and counts the modules whose path contains the library's name.
  const loads = async (code: string, library: string) =>
    (await bundleOf(code)).modules.filter((path) => path.includes(library)).length
  const print = "export { printMarkdown } from '@quendal/print/markdown/print-markdown'"
  row('modules of the typesetter for documents with a print', await loads(print, '@mathjax'), 0)
  const label = "export { mathTextSvg } from '@quendal/print/math/label-svg'"
  row(
    'modules of both typesetters with the labels of drawings',
    (await loads(label, 'katex')) + (await loads(label, '@mathjax')),
    0,
  )
})
