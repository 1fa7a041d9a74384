import { loadChunk } from '@quendal/kit/chunk-loading'
import { type BlockFamily, blockFamilyRegistry } from '../../families'

type Views = Readonly<Record<string, unknown>>

const family = (minHeight: number, load: () => Promise<Views>): BlockFamily => ({
  minHeight,
  load: () => loadChunk(load),
})

const loadSource = async () => {
  const views = await import('./source')
  return { ...views, default: views.MermaidBlock }
}
const loadDiff = () => import('./diff')

/** Simple views of everything that an answer can hold, made of what other content is drawn with. */
export const PLAIN_BLOCK_FAMILIES: Readonly<Record<string, BlockFamily>> = {
  reasoning: family(24, () => import('./reasoning')),
  media: family(96, () => import('./media')),
  table: family(96, () => import('./table')),
  diff: family(96, loadDiff),
  searchReplace: family(96, loadDiff),
  data: family(96, () => import('./data')),
  nested: family(24, () => import('./nested')),
  listChange: family(96, () => import('./list-change')),
  mermaid: family(96, loadSource),
  diagram: family(96, loadSource),
  visualMap: family(96, loadSource),
  artifact: family(96, loadSource),
}

/** For an embedding that has no views of its own, before it draws its first block. It keeps those that it has. */
export function registerPlainBlockViews(): void {
  const families = blockFamilyRegistry()
  for (const [name, plain] of Object.entries(PLAIN_BLOCK_FAMILIES)) families[name] ??= plain
}
