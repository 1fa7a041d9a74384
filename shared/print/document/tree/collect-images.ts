import type { DocumentTree } from './document-tree'
import { allBlocks, inlinesOf } from './parts'

/** The addresses of all pictures in the text and its notes, each once. */
export const collectImageUrls = (tree: DocumentTree): string[] => {
  const addresses = allBlocks(tree).flatMap((block) => [
    ...(block.type === 'figure' ? [block.url] : []),
    ...inlinesOf(block).flatMap((inline) => (inline.type === 'image' ? inline.url : [])),
  ])
  return [...new Set(addresses)]
}
