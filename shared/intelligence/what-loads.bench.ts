import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

const PAGES = [
  ['reads an answer as text', "export { stripThinking } from '@quendal/rich-content/thinking'"],
  ['is connected to the platform', "export { connectPage } from '@quendal/data'"],
] as const

for (const [what, source] of PAGES) {
  benchmark(`A page that ${what}`, async (row) => {
    const { modules } = await bundleOf(source)
    row('modules of agent runs it loads', modules.filter((path) => /shared\/intelligence\//.test(path)).length, 0)
  })
}
