import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

const READY_DIALOG = /app-dialogs\/.*-dialog\.tsx$/

benchmark('A page with the seven ready dialogs', async (row) => {
  const { modules, lazyChunks } = await bundleOf(`export * from '@quendal/design-system/app-dialogs'`)
  row('dialogs it loads at once', modules.filter((module) => READY_DIALOG.test(module)).length, 0)
  row(
    'chunks that hold them',
    lazyChunks.filter((chunk) => chunk.some((module) => READY_DIALOG.test(module))).length,
    1,
  )
})
