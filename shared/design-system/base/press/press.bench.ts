import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

benchmark('A page that imports cn and useActionClick', async (row) => {
  const { modules } = await bundleOf(`
    export { cn } from '@quendal/design-system/cn'
    export { useActionClick } from '@quendal/design-system/press'
  `)
  const loaded = (pattern: RegExp) => modules.filter((module) => pattern.test(module)).length
  row('modules of notices it loads', loaded(/\/(notify|notices|notice-text)/), 0)
  row('modules of formats it loads', loaded(/\/(format|value-formats)/), 0)
  row('modules of icons it loads', loaded(/shared\/icons|lucide/), 0)
})
