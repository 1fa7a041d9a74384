import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import type { Node } from '@xyflow/react'
import type { GraphArrangementOptions } from '../../graph-canvas/arrangement/arrangement'
import { arrangeByPreset, type LayoutResult } from '../../graph-canvas/arrangement/run-layout'
import { inferFlowDirection, layoutDiagram } from '../../layouts/diagram-layout'
import { ORG_CHART_CARD } from '../../layouts/measures'
import { GROUP_KIND, nodeSize } from '../../layouts/node-facts'
import { textScale } from '../../text-scale'
import { knownLayout } from './last-layouts'

/** The arrangement that the diagram asks for, beside those that a person can choose. */
export const OWN_ARRANGEMENT = { id: 'own', label: 'As drawn', hint: 'As the diagram itself asks' }

type Arrange = NonNullable<GraphArrangementOptions['arrange']>
type AskedLayout = Pick<DiagramSpec, 'layout' | 'type'>

/** All that a layout of the whole diagram is told of a box. */
const factsOf = ({ id, type, parentId, hidden, measured, width, height, data }: Node) =>
  [id, type, parentId, hidden, measured, width, height, data.spec_type, data.generation] as const

export const layoutOf =
  ({ layout, type }: AskedLayout): Arrange =>
  (nodes, edges, arrangement, facts) => {
    const lines = edges.map(({ source, target, data }) => [source, target, data?.relationship])
    const madeFrom = [layout, type, arrangement, facts.frame, facts.folded, nodes.map(factsOf), lines]
    return knownLayout(madeFrom, () => arrangeDiagram({ layout, type }, nodes, edges, arrangement, facts))
  }

/** Of the button below a box, with the distance between them. */
export const foldButtonHeight = (): number => 22 * textScale()
/** A button closer to the next box would seem to belong to that. */
const CLEAR_BELOW = 6

/** People of a team stand so close below each other that the button of one would lie on the next. */
const withFoldButton =
  (folded: ReadonlySet<string>, room: number) =>
  (node: Node): Node => {
    const { width, height } = nodeSize(node)
    return folded.has(node.id) ? { ...node, measured: { width, height: height + room } } : node
  }

async function arrangeDiagram(
  { layout, type }: AskedLayout,
  ...[nodes, edges, arrangement, { frame, folded, signal }]: Parameters<Arrange>
): Promise<LayoutResult> {
  if (arrangement !== OWN_ARRANGEMENT.id) {
    return arrangeByPreset([...nodes], [...edges], { preset: arrangement, frame, signal })
  }
  const size = frame && { width: frame.w, height: frame.h }
  const roomy =
    type === 'orgchart'
      ? nodes.map(withFoldButton(new Set(folded), foldButtonHeight() + CLEAR_BELOW - ORG_CHART_CARD.stackGapY))
      : nodes
  const arranged = await layoutDiagram(roomy, edges, { ...layout, type, frame: size, signal })
  const groups = arranged.flatMap((node) =>
    node.type === GROUP_KIND && node.width && node.height
      ? [[node.id, { width: node.width, height: node.height }] as const]
      : [],
  )
  return { places: new Map(arranged.map(({ id, position }) => [id, position])), sizes: new Map(groups) }
}

/** The arrangements whose boxes follow each other downwards. */
const DOWNWARDS = ['flow-down', 'fit-screen']

/** Which way the diagram flows in that arrangement. */
export function flowOf(diagram: DiagramSpec, arrangement: string, isAsDrawn: boolean): string {
  const { direction, core } = diagram.layout
  if (arrangement !== OWN_ARRANGEMENT.id) return DOWNWARDS.includes(arrangement) ? 'TB' : 'LR'
  if (isAsDrawn) return inferFlowDirection(diagram)
  return core ? flowOf(diagram, core, false) : direction
}
