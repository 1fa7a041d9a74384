/*
 * Puts a diagram into words: the value goes through `diagramOfArtifact`, the reader the drawing
 * uses too, and its boxes and lines are then handed to `boxesInWords` as plain texts.
 */
import { diagramIn, nodeText } from '@quendal/rich-content/figures/diagram-spec'
import { type Fields, valueInWords } from '@quendal/rich-content/written-fields'
import { boxesInWords } from '../boxes-in-words'
import { diagramOfArtifact } from './read-artifact'

export function diagramInWords(value: Fields): string | undefined {
  const diagram = diagramOfArtifact({ data: diagramIn(value) })
  // Without a list of nodes there is no diagram, and the caller gets undefined rather than an
  // empty text.
  if (!diagram) return undefined
  return boxesInWords({
    title: valueInWords(diagram.title),
    description: valueInWords(diagram.description),
    boxes: diagram.nodes.map((node) => ({
      id: node.id,
      label: nodeText(node),
      notes: [valueInWords(node.description), valueInWords(node.details)].filter(Boolean),
      parentId: node.parentId,
    })),
    links: diagram.edges.map(({ source, target, label, marker }) => ({
      from: source,
      to: target,
      label: valueInWords(label),
      marker,
    })),
  })
}
