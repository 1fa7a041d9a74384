/*
 * Bundles tiny entry sources and counts the modules from shared/intelligence that come along. Two
 * cases take a page that cleans answer text or connects to the platform, without starting an agent
 * run. The last takes the engine and its start module, and counts just the extras for context,
 * page scope and tool calls.
 */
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

/** Only messages that bring such things need these. */
const EXTRAS = /shared\/intelligence\/(?:context\/(?:rules|page-scope)|tool-calls\/(?:router|resume))/

benchmark('A message without context rows, tools and page scope', async (row) => {
  const parts = ['engine', 'start'].map((part) => `export * as ${part} from '@quendal/intelligence/${part}'`)
  const { modules } = await bundleOf(parts.join('\n'))
  row('modules it loads for them', modules.filter((path) => EXTRAS.test(path)).length, 0)
})
