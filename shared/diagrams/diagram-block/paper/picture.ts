import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { mathTextSvg } from '@quendal/print/math/label-svg'
import { type DiagramSpec, parseDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { layoutDiagram } from '../../layouts/diagram-layout'
import type { GraphNode } from '../../layouts/graph'
import { absoluteBox, GROUP_KIND, nodesById } from '../../layouts/node-facts'
import { standsAsDrawn } from '../flow/own-places'
import { drawDiagram, paperBox, type ShownBoxes } from './drawing'

/** Where the boxes would stand on a canvas, which nobody has drawn here. */
async function places(diagram: DiagramSpec): Promise<ShownBoxes> {
  const isFamily = diagram.type === 'pedigree'
  const nodes = diagram.nodes.map((node): GraphNode => {
    const { width, height } = paperBox(node, isFamily && !node.isGroup, undefined)
    const { id, position, parentId, isGroup, generation } = node
    return { id, position, parentId, width, height, type: isGroup ? GROUP_KIND : undefined, data: { generation } }
  })
  const lines = diagram.edges.map(({ relationship, ...edge }) => ({ ...edge, data: { relationship } }))
  const placed = standsAsDrawn(diagram)
    ? nodes
    : await layoutDiagram(nodes, lines, { ...diagram.layout, type: diagram.type })
  const byId = nodesById(placed)
  return new Map(placed.map((node) => [node.id, absoluteBox(node, byId)]))
}

/** The diagram for paper. Nothing for a text that can't be read, or that holds no boxes. */
export async function pictureOfDiagram(text: string): Promise<{ readonly svg: string; readonly alt: string } | null> {
  const diagram = nullIfThrown(() => parseDiagramSpec(text))
  const drawing = diagram && (await drawDiagram(diagram, await places(diagram), mathTextSvg))
  return drawing ? { svg: drawing.svg, alt: diagram.title?.trim() || 'Diagram' } : null
}
