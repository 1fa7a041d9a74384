import { parseJson } from '@quendal/kit/parse-json'
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { DiagramSource } from '@quendal/rich-content/figures/diagram-spec'
import { structuredMapParts } from '../map-engine/map-parts'
import { readVisualMap } from './read-visual-map'

/** The map as a diagram that people can arrange. Nothing for a map whose parts lie in no plain lists. */
export function visualMapToDiagram(value: unknown): DiagramSource | undefined {
  const map = readVisualMap(typeof value === 'string' ? parseJson(value) : value)
  const parts = map && structuredMapParts(map.type, map.spec)
  if (!parts) return undefined
  const { nodes, links, diagramType: type, direction, mainPath } = parts
  const { meta } = map.spec
  const description = textFieldOf(meta, 'subtitle').trim()
  const document = {
    title: textFieldOf(meta, 'title').trim(),
    ...(description && { description }),
    type,
    nodes,
    edges: links,
    layout: { direction, algorithm: 'flow', ...(mainPath && { mainPath }) },
  }
  return document
}
