import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

benchmark('A page with a resolver and one static icon of the set', async (row) => {
  const { modules } = await bundleOf(`
    export { Zap } from 'lucide-react'
    export { asSetGlyph, hasSetIcon, loadSetIcon } from '@quendal/icons/icon-set'
    export { createIconResolver } from '@quendal/icons/resolver'
  `)
  const loaded = (pattern: RegExp) => modules.filter((module) => pattern.test(module)).length
  row('icons of the set it loads at once', loaded(/lucide-react.*\/icons\//), 1)
  row('tables of marks and air it loads at once', loaded(/(marks|air-table)\.generated/), 0)
})
