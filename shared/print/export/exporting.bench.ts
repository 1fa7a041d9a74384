import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import { exportContent } from './formats/export-content'
import type { TransferPayload } from './payload'

const LIBRARIES =
  /fflate|xlsx|jspdf|html2canvas|html-to-image|dompurify|katex|parse5|print\/(?:markdown|copy-html|document)/

benchmark('Files: what one import brings along', async (row) => {
  const loads = async (code: string) => (await bundleOf(code)).modules.filter((path) => LIBRARIES.test(path)).length
  const engine = "export { loadCaptureEngine } from '@quendal/print/capture'"
  row('modules of libraries with a view that can be saved as a PDF', await loads(engine), 0)
  const exporter = "export { exportContent } from '@quendal/print/export/formats/export-content'"
  row('modules of libraries with a table that can be exported', await loads(exporter), 0)
})

function table(count: number): TransferPayload {
  const ids = ['order', 'freight', 'quay', 'crates']
  return {
    kind: 'rows',
    columns: ids.map((id) => ({ id, label: id, path: `/${id}`, visible: true })),
    rows: Array.from({ length: count }, (_, order) => ({ order, freight: 'Tea, black', quay: '=north', crates: 7.5 })),
  }
}

benchmark('Files: 10,000 rows against 1,000', async (row) => {
  for (const format of ['csv', 'xlsx']) {
    const [many, few] = [table(10_000), table(1000)]
    row(
      `time to write ${format}`,
      ratio(await timeOf(() => exportContent(many, format)), await timeOf(() => exportContent(few, format))),
      '10×',
    )
  }
})
