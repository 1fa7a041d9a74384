import { loadChunk } from '@quendal/kit/chunk-loading'
import { loadMermaidBlock, loadVisualMapBlock } from '@quendal/rich-content/late-parts'
import { type BlockFamily, blockFamilyRegistry } from '../../../blocks/families'
import type { ViewFamily, ViewsOfFamily } from '../../view-props'

const loadSource = () => import('./source')
const loadMermaid = async () => {
  const { default: MermaidBlock } = await loadMermaidBlock()
  return { MermaidBlock, default: MermaidBlock }
}
const loadDiff = () => import('./diff')

type PlainFamilies = {
  readonly [Family in Exclude<ViewFamily, 'code'>]: {
    /** In pixels, kept while it loads. */
    readonly minHeight: number
    readonly load: () => Promise<ViewsOfFamily<Family>>
  }
}

const FAMILIES: PlainFamilies = {
  reasoning: { minHeight: 24, load: () => import('./reasoning') },
  media: { minHeight: 96, load: () => import('./media') },
  table: { minHeight: 96, load: () => import('./table') },
  diff: { minHeight: 96, load: loadDiff },
  searchReplace: { minHeight: 96, load: loadDiff },
  data: { minHeight: 96, load: () => import('./data') },
  nested: { minHeight: 24, load: () => import('./nested') },
  listChange: { minHeight: 96, load: () => import('./list-change') },
  mermaid: { minHeight: 240, load: loadMermaid },
  diagram: { minHeight: 96, load: loadSource },
  visualMap: { minHeight: 192, load: loadVisualMapBlock },
  artifact: { minHeight: 96, load: loadSource },
}

/** Simple views of everything that an answer can hold, made of what other content is drawn with. */
const PLAIN_BLOCK_FAMILIES: Readonly<Record<string, BlockFamily>> = Object.fromEntries(
  Object.entries(FAMILIES).map(([name, { minHeight, load }]) => [
    name,
    { minHeight, load: () => loadChunk<Readonly<Record<string, unknown>>>(load) },
  ]),
)

/** For an embedding that has no views of its own, before it draws its first block. It keeps those that it has. */
export function registerPlainBlockViews(): void {
  const families = blockFamilyRegistry()
  for (const [name, plain] of Object.entries(PLAIN_BLOCK_FAMILIES)) families[name] ??= plain
}
