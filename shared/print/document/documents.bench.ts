import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import { citationKit } from './citations/engine'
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

benchmark('Documents: what a text without citations and formulas loads', async (row) => {
  const { modules } = await bundleOf("export { prepareDocument } from '@quendal/print/document/tree/prepare-document'")
  row(
    'modules of the citation engine and the typesetter',
    modules.filter((path) => /citeproc|mathjax\//.test(path)).length,
    0,
  )
})
