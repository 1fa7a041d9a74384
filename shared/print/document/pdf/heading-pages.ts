import type { ImageMap, ResolvedImage } from '../export/images/resolve-images'
import type { FontLoaders } from '../fonts/font-loaders'
import { prepareFonts } from '../fonts/prepare-fonts'
import type { DocumentTree } from '../tree/document-tree'
import { buildPdfDefinition } from './definition'
import { renderPdfDefinition } from './document-to-pdf'
import { destination } from './pdf-context'
import { placedNodes } from './placed-nodes'

/** One grey pixel. Only the room that a picture takes matters here, and the writer doesn't know all formats. */
const STAND_IN =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNoAAAAggCBd81ytgAAAABJRU5ErkJggg=='

const standIn = (image: ResolvedImage | null) => image && { ...image, dataUrl: STAND_IN }

/** On which page each heading of the contents begins. What it finds out about fonts is no news for the person. */
export async function measureHeadingPages(
  tree: DocumentTree,
  images: ImageMap,
  fonts?: FontLoaders,
): Promise<ReadonlyMap<string, number>> {
  const sizes = new Map(Array.from(images, ([address, image]) => [address, standIn(image)] as const))
  const definition = buildPdfDefinition(tree, sizes, await prepareFonts(tree, fonts))
  await renderPdfDefinition(definition)
  const ids = new Map(tree.toc.map(({ id }) => [destination(id), id]))
  const pages = new Map<string, number>()
  for (const { id: place = '', positions } of placedNodes(definition.content)) {
    const id = ids.get(place)
    const page = positions?.[0]?.pageNumber
    if (id !== undefined && page !== undefined && !pages.has(id)) pages.set(id, page)
  }
  return pages
}
