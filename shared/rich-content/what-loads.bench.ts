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

benchmark('A page that frames others', async (row) => {
  const fence = await bundleOf("export { HtmlPageFence } from '@quendal/rich-content/html/html-page-fence'")
  const isFrame = (path: string) => path.includes('html/sandbox')
  row('modules of frames that it loads while it shows their source', fence.modules.filter(isFrame).length, 0)
  const frame = await bundleOf("export { HtmlDocumentFrame } from '@quendal/rich-content/html/sandbox/html-frame'")
  const drawsHoles = (path: string) => /render-block-(?:layer|content)/.test(path)
  row('modules that draw holes, before a page has one', frame.modules.filter(drawsHoles).length, 0)
})

benchmark('A page that draws markdown', async (row) => {
  const late = ['katex', 'gemoji', 'parse5', 'hast-util-sanitize', 'node_modules/yaml', 'smol-toml']
  const isLate = (path: string) => late.some((name) => path.includes(name))
  const core = await bundleOf("export { MarkdownCore } from '@quendal/rich-content/markdown-core'")
  row(
    'modules of the parser it loads before the first text',
    core.modules.filter((path) => /micromark/.test(path)).length,
    0,
  )
  const pipeline = await bundleOf("export { default } from '@quendal/rich-content/markdown-core-impl'")
  row(
    'modules of the typesetter, emoji and readers of HTML and YAML with the pipeline',
    pipeline.modules.filter(isLate).length,
    0,
  )
})

const OF_KINDS = /\/(?:registries|registry|components|tables|schema|reads|block-frame)\/|node_modules\/ajv/

benchmark('A page that draws titles', async (row) => {
  const inline = await bundleOf(
    "export { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'",
  )
  const isParser = (path: string) => /micromark|mdast/.test(path)
  row('modules of the markdown parser that it loads while all are plain', inline.modules.filter(isParser).length, 0)
  row('modules of kinds, validator and block frame', inline.modules.filter((path) => OF_KINDS.test(path)).length, 0)
  const all = await bundleOf("export { RichContent } from '@quendal/rich-content/rich-content/rich-content'")
  row('modules of the parser with all levels', all.modules.filter(isParser).length, 0)
})

const VIEWS =
  /\/(?:views\/(?:plain|structured)|code\/(?:block|highlighted-code|highlight)|json|html)\/|file-media|shiki/

benchmark('A page that draws the blocks of answers', async (row) => {
  const { modules } = await bundleOf("export { default } from '@quendal/rich-content/renderer/block-renderer'")
  const views = modules.filter((path) => VIEWS.test(path))
  row('modules of views that it loads with the renderer, but for prose', views.length, 0)
})

benchmark('A page that draws artifacts', async (row) => {
  const isView = (path: string) => /shared\/(?:artifacts|diagrams)\/|(?:code|html)\/[\w-]+-artifact\./.test(path)
  for (const module of ['artifacts/types', 'canvas', 'artifacts/stage']) {
    const { modules } = await bundleOf(`export * from '@quendal/rich-content/${module}'`)
    row(`modules of views that ${module} loads before one is drawn`, modules.filter(isView).length, 0)
  }
})
