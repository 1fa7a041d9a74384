import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

const PAGES = [
  ['a test for tables', 'isPipeTableStart', 'source/pipe-tables'],
  ['the reader of fence openers', 'parseFenceOpener', 'code-ranges'],
] as const

for (const [what, name, module] of PAGES) {
  benchmark(`A page that imports ${what}`, async (row) => {
    const { modules } = await bundleOf(`export { ${name} } from '@quendal/rich-content/${module}'`)
    row(
      'modules of the scanner or the parser it loads',
      modules.filter((path) => /scanner|parser/.test(path)).length,
      0,
    )
  })
}

benchmark('A page that shows code', async (row) => {
  const { modules } = await bundleOf("export { CodeBlock } from '@quendal/rich-content/code/code-block'")
  row('modules of the highlighter it loads before it draws', modules.filter((path) => path.includes('shiki')).length, 0)
})
