import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import { documentText } from '../copy-html/document-text'
import { citationKit } from './citations/engine'
import type { DocumentFormat } from './export/document-formats'
import { exportDocument } from './export/export-document'
import { loadPdfWriter } from './fonts/pdf-writer'
import { PACKAGE_FONTS } from './testing/font-packages'
import { HOSTILE_DOCUMENT } from './testing/hostile-document'
import { LONG_DOCUMENT } from './testing/long-document'
import { bookFaults, printedByOffice } from './testing/slow-judges'
import { parseDocument } from './tree/parse-document'
import { documentToHtml } from './web-page/document-html'

const SIGNS = ['[@', '{#', '![', '|', ':', '<!--']
const LENGTH = 1_000_000

const write = (text: string) => documentToHtml(parseDocument(text))

benchmark('Documents: a text of one sign, twice as long', async (row) => {
  for (const sign of SIGNS) {
    const text = sign.repeat(LENGTH / sign.length)
    const [once, twice] = [await timeOf(() => write(text)), await timeOf(() => write(text + text))]
    row(`time for ${JSON.stringify(sign)}`, ratio(twice, once), '2×')
  }
})

benchmark('Documents: 1,000 citations against 500', async (row) => {
  const references = Array.from({ length: 100 }, (_, index) => ({
    id: `r${index}`,
    title: `Title ${index}`,
    author: [{ family: `Name${index % 40}` }],
    issued: { 'date-parts': [[2000 + (index % 20)]] },
  }))
  const text = (count: number) => Array.from({ length: count }, (_, index) => `Words [@r${index % 100}].\n\n`).join('')
  const time = (count: number) => timeOf(() => parseDocument(text(count), { references, citationKit }), 3)
  row('time to read the text', ratio(await time(1000), await time(500)), '2×')
})

const chapters = (count: number) =>
  Array.from({ length: count }, (_, index) => {
    const words = 'The harbour measures the tide and the people who write it down. '.repeat(12 + (index % 9))
    return `## Chapter ${index}\n\n${words}\n\n- one\n- two\n\n${words}\n\n| a | b |\n|---|---|\n| 1 | 2 |\n\n`
  }).join('')

benchmark('Documents: a PDF of ten times the pages', async (row) => {
  const write = async (text: string) => {
    const start = performance.now()
    const { pageCount } = await exportDocument(text, 'pdf')
    return { ms: performance.now() - start, pageCount }
  }
  await write(chapters(1))
  const [few, many] = [await write(chapters(40)), await write(chapters(400))]
  row('pages', `${few.pageCount} and ${many.pageCount}`)
  row('time', ratio(many.ms, few.ms), 'at most 20×')
})

/** The same words, for the library alone. */
const bareContent = (count: number) =>
  chapters(count)
    .split('\n\n')
    .map((text) => ({ text, margin: [0, 0, 0, 7] }))

/** How long the work takes, and the most memory in use whenever a page begins. */
async function costOf(work: (onPage: () => void) => Promise<unknown>): Promise<{ ms: number; bytes: number }> {
  const before = process.memoryUsage().heapUsed
  let most = 0
  const start = performance.now()
  await work(() => {
    most = Math.max(most, process.memoryUsage().heapUsed)
  })
  return { ms: performance.now() - start, bytes: most - before }
}

benchmark('Documents: a PDF of 200 pages against a bare run of the PDF library', async (row) => {
  const writer = await loadPdfWriter()
  const writeBare = (count: number) =>
    costOf((background) => writer.createPdf({ content: bareContent(count), background }).getBuffer())
  const write = (count: number) => costOf((onPage) => exportDocument(chapters(count), 'pdf', { onPage }))
  await write(1)
  await writeBare(1)
  const [bare, ours] = [await writeBare(225), await write(225)]
  row('time', ratio(ours.ms, bare.ms), 'at most 2×')
  row('memory', ratio(ours.bytes, bare.bytes), 'at most 2×')
})

/** Each word once, but for formulas. Very short ones are found everywhere, and very long ones are cut. */
const wordsOf = (text: string): readonly string[] => [
  ...new Set(
    documentText(parseDocument(text))
      .replace(/\$[^$]+\$/g, '')
      .match(/\p{L}{3,40}/gu),
  ),
]

benchmark('Documents: what others say of the files', async (row) => {
  for (const [name, text] of Object.entries({ long: LONG_DOCUMENT, hostile: HOSTILE_DOCUMENT })) {
    const write = (format: DocumentFormat) =>
      exportDocument(text, format, { fonts: PACKAGE_FONTS, imageLoader: async () => null })
    row(`faults of the ${name} book, for the reference checker`, await bookFaults((await write('epub')).bytes), 0)
    const printed = (await printedByOffice((await write('docx')).bytes)).replace(/[-\s]/g, '').toLowerCase()
    const missing = wordsOf(text).filter((word) => !printed.includes(word.toLowerCase()))
    row(
      `words of the ${name} text that LibreOffice doesn't print from its Word file`,
      missing.join(' ') || 'none',
      'none',
    )
  }
})

benchmark('Documents: what a web page loads', async (row) => {
  const { modules } = await bundleOf("export { documentToHtml } from '@quendal/print/document/web-page/document-html'")
  row('modules of PDF, Word and zip writers', modules.filter((path) => /pdfmake|\/docx\/|fflate/.test(path)).length, 0)
})

benchmark('Documents: what a text without citations and formulas loads', async (row) => {
  const { modules } = await bundleOf("export { prepareDocument } from '@quendal/print/document/tree/prepare-document'")
  row(
    'modules of the citation engine and the typesetter',
    modules.filter((path) => /citeproc|mathjax\//.test(path)).length,
    0,
  )
})
