// How diagrams and maps of an answer stand on paper.
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { parseJson } from '@quendal/kit/parse-json'
import type { PrepareBlock, PrintPicture } from '@quendal/print/markdown/print-form'

async function diagramPicture(text: string): Promise<PrintPicture | null> {
  const { pictureOfDiagram } = await loadWithRecovery(() => import('./diagram-block/paper/picture'))
  return pictureOfDiagram(text)
}

async function mapPicture(text: string): Promise<PrintPicture | null> {
  const [engine, { readVisualMap, mapTitle }] = await loadWithRecovery(() =>
    Promise.all([import('./map-engine'), import('./visual-map/read-visual-map')]),
  )
  const map = readVisualMap(parseJson(text))
  if (!map) return null
  const { ok, svg } = await engine.render(map.type, map.spec, { theme: 'light', mode: 'embed' })
  return ok ? { svg, alt: mapTitle(map) ?? 'Map' } : null
}

/** A picture in light colours of a diagram or map. Nothing for any other block, and for one that can't be drawn. */
export const diagramPrintForm: PrepareBlock = ({ type, body }) => {
  switch (type) {
    case 'mermaid':
      return loadWithRecovery(() => import('./mermaid/picture')).then(({ mermaidPicture }) => mermaidPicture(body))
    case 'diagram':
      return diagramPicture(body)
    case 'visual_map':
      return mapPicture(body)
    default:
      return undefined
  }
}
