import { longestPause } from '@quendal/rich-content/json/testing/long-texts'
import { benchmark, ratio } from '@quendal/testing/benchmark'
import { exportDocument } from './export-document'

const BOOK = Array.from(
  { length: 200 },
  (_, chapter) => `# Chapter ${chapter}\n\n${'The tide rises twice a day. '.repeat(100)}`,
).join('\n\n')

benchmark('Documents: a page that writes a book of 200 pages', async (row) => {
  await exportDocument('# Once', 'pdf')
  const start = performance.now()
  let pageCount: number | undefined
  const pause = await longestPause(async () => {
    pageCount = (await exportDocument(BOOK, 'pdf')).pageCount
  })
  row('pages', String(pageCount))
  row('the longest pause of the page, of the whole time', ratio(pause, performance.now() - start), 'at most 0.2×')
})
