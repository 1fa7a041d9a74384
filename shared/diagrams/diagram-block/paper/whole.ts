// All of a diagram on paper, also what is folded on the canvas.
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { layoutDiagram } from '../../layouts/diagram-layout'
import type { Frame, GraphNode, Size } from '../../layouts/graph'
import { fitZoom } from '../../layouts/measures'
import { absoluteBox, GROUP_KIND, nodesById } from '../../layouts/node-facts'
import { standsAsDrawn } from '../flow/own-places'
import { sheetsOf } from '../org-chart/sheets'
import { type DiagramDrawing, drawDiagram, paperBox, type ShownBoxes, type WriteLabel } from './drawing'

/** Where the boxes would stand on a canvas of that size, which nobody has drawn here. */
async function placesOnPaper(diagram: DiagramSpec, frame?: Frame): Promise<ShownBoxes> {
  const isFamily = diagram.type === 'pedigree'
  const nodes = diagram.nodes.map((node): GraphNode => {
    const { width, height } = paperBox(node, isFamily && !node.isGroup, undefined)
    const { id, position, parentId, isGroup, generation } = node
    return { id, position, parentId, width, height, type: isGroup ? GROUP_KIND : undefined, data: { generation } }
  })
  const lines = diagram.edges.map(({ relationship, ...edge }) => ({ ...edge, data: { relationship } }))
  const placed = standsAsDrawn(diagram)
    ? nodes
    : await layoutDiagram(nodes, lines, { ...diagram.layout, type: diagram.type, frame })
  const byId = nodesById(placed)
  return new Map(placed.map((node) => [node.id, absoluteBox(node, byId)]))
}

export const isAllShown = ({ nodes }: DiagramSpec, shown: ShownBoxes) => nodes.every(({ id }) => shown.has(id))

/** As it stands on the canvas, if that shows all of it. `shown` lacks what is folded. */
export const drawWhole = async (diagram: DiagramSpec, shown: ShownBoxes, write: WriteLabel) =>
  drawDiagram(diagram, isAllShown(diagram, shown) ? shown : await placesOnPaper(diagram), write)

/** Smaller, the words of a box can't be read on paper. */
const LEAST_SCALE = 0.6

/** The same on sheets of that size. Only an org chart gets several: nobody could read all of a large one on one sheet. */
export async function drawSheets(
  diagram: DiagramSpec,
  shown: ShownBoxes,
  write: WriteLabel,
  sheet: Size,
): Promise<readonly DiagramDrawing[]> {
  const whole = await drawWhole(diagram, shown, write)
  if (!whole) return []
  const isReadable = fitZoom(whole.width, whole.height, sheet) >= LEAST_SCALE
  if (diagram.type !== 'orgchart' || isReadable) return [whole]
  const drawn = sheetsOf(diagram, sheet).map(async (part) => drawDiagram(part, await placesOnPaper(part, sheet), write))
  return (await Promise.all(drawn)).filter((drawing) => drawing !== undefined)
}
