// What a diagram asks of its layout, in the words of the canvas.
import type { DiagramLayout, DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { type ArrangeOptions, arrangeGraph } from './arrange/arrange-graph'
import { type EngineDirection, type EngineSettings, SETTING } from './engine/settings'
import type { Frame, GraphEdge, GraphNode, Link, Point } from './graph'
import { largest } from './measures'
import { nodeSize } from './node-facts'
import { placePeople, placePeopleUpwards } from './org-chart/place-people'

type FlowDirection = 'TB' | 'LR' | 'BT' | 'RL'

const ENGINE_DIRECTIONS: ReadonlyMap<string | undefined, EngineDirection> = new Map([
  ['TB', 'DOWN'],
  ['LR', 'RIGHT'],
  ['BT', 'UP'],
  ['RL', 'LEFT'],
])

/** Between the generations of a family tree. */
const GENERATION_ROW_GAP = 80
const PERSON_HEIGHT = 120

/** A diagram's wishes, with its type. */
interface LayoutRequest extends Pick<Partial<DiagramLayout>, 'core' | 'direction'> {
  readonly algorithm?: string
  readonly type?: string
}

interface LayoutChoice {
  readonly preset: string
  readonly engineSettings: EngineSettings
}

/** The preset for the request, and what the engine is told beyond it. A preset that is named counts alone. */
export function specLayoutPreset({ core, direction, algorithm, type }: LayoutRequest): LayoutChoice {
  if (core) return { preset: core, engineSettings: {} }
  if (algorithm === 'grid') {
    const packing = {
      [SETTING.algorithm]: 'rectpacking',
      [SETTING.nodeToNode]: '48',
      [SETTING.aspectRatio]: '1.6',
    }
    return { preset: 'flow-right', engineSettings: packing }
  }
  if (algorithm === 'radial') {
    return { preset: 'flow-right', engineSettings: { [SETTING.algorithm]: 'radial', [SETTING.nodeToNode]: '64' } }
  }
  const towards = ENGINE_DIRECTIONS.get(direction)
  const engineSettings: EngineSettings = towards ? { [SETTING.direction]: towards } : {}
  if (type === 'orgchart' || algorithm === 'tree') {
    return { preset: 'branches', engineSettings: { ...engineSettings, [SETTING.nodeToNode]: '72' } }
  }
  return { preset: direction === 'TB' || direction === 'BT' ? 'flow-down' : 'flow-right', engineSettings }
}

/** Lines between relatives of one generation. They lead nowhere, so a layout leaves them out. */
export const isCoupleEdge = ({ data }: Pick<GraphEdge, 'data'>): boolean =>
  ['marriage', 'divorced', 'consanguineous'].includes(String(data?.relationship))

interface DiagramLayoutRequest extends LayoutRequest {
  readonly mainPath?: readonly string[] | undefined
  readonly frame?: Frame | undefined
  readonly signal?: AbortSignal | undefined
}

/** The boxes of a diagram where it asks for them. */
export async function layoutDiagram<Node extends GraphNode>(
  nodes: readonly Node[],
  edges: readonly GraphEdge[],
  { frame, mainPath, signal, ...request }: DiagramLayoutRequest,
): Promise<readonly Node[]> {
  const isFamily = request.type === 'pedigree'
  const hasFrame = frame && frame.width > 0 && frame.height > 0
  const placed = await arrangeGraph(nodes, isFamily ? edges.filter((edge) => !isCoupleEdge(edge)) : edges, {
    ...specLayoutPreset(request),
    ...(hasFrame && { frame }),
    ...(!request.core && { mainPath }),
    ...(request.type === 'orgchart' && !request.core && orgChartOptions(request.direction)),
    signal,
  })
  return isFamily && request.direction === 'TB' && !request.core ? pedigreeGenerationRows(placed) : placed
}

/**
 * Packed into a few rows, teams would stand below people who don't lead them. Charts that run sideways have their teams
 * in columns anyway.
 */
const orgChartOptions = (direction: string | undefined): Pick<ArrangeOptions, 'pack' | 'fold' | 'place'> => {
  if (direction === 'LR' || direction === 'RL') return { pack: false, fold: false }
  return { place: direction === 'BT' ? placePeopleUpwards : placePeople }
}

const generationOf = ({ data }: GraphNode): number | undefined =>
  typeof data?.generation === 'number' ? data.generation : undefined

/** Each generation of a family tree in a row of its own. Without two known generations all stays as it is. */
export function pedigreeGenerationRows<Node extends GraphNode>(nodes: readonly Node[]): readonly Node[] {
  const people = nodes.filter(({ parentId }) => !parentId)
  const generations = [...new Set(people.map((node) => generationOf(node) ?? 0))].toSorted((one, other) => one - other)
  if (generations.length <= 1 || nodes.every((node) => generationOf(node) === undefined)) return nodes
  const tallest = largest(nodes.map(({ measured, height }) => measured?.height ?? height ?? PERSON_HEIGHT))
  return nodes.map((node) => {
    if (node.parentId) return node
    const row = generations.indexOf(generationOf(node) ?? 0)
    return { ...node, position: { x: node.position.x, y: row * (tallest + GENERATION_ROW_GAP) } }
  })
}

type PlacedDiagram = Pick<DiagramSpec, 'type' | 'edges'> & {
  readonly nodes: readonly { readonly id: string; readonly position?: Point }[]
  readonly layout?: Partial<DiagramLayout>
}

/** Where a diagram flows whose boxes were placed by hand. Without places its own words count. */
export function inferFlowDirection({ nodes, edges, layout, type }: PlacedDiagram): string {
  const places = new Map(nodes.map(({ id, position }) => [id, position]))
  const ways = edges.flatMap(({ source, target }) => {
    const from = places.get(source)
    const to = places.get(target)
    return from && to ? [{ x: to.x - from.x, y: to.y - from.y }] : []
  })
  const sum = (extents: readonly number[]) => extents.reduce((total, extent) => total + extent, 0)
  const across = sum(ways.map(({ x }) => Math.abs(x)))
  const down = sum(ways.map(({ y }) => Math.abs(y)))
  if (across === 0 && down === 0) return layout?.direction || (type === 'timeline' ? 'LR' : 'TB')
  if (across > down) return sum(ways.map(({ x }) => x)) < 0 ? 'RL' : 'LR'
  return sum(ways.map(({ y }) => y)) < 0 ? 'BT' : 'TB'
}

export type Side = 'top' | 'bottom' | 'left' | 'right'

/** The sides of a box that lines leave and reach when a diagram flows this way. */
export function handleSides(direction: string): { readonly source: Side; readonly target: Side } {
  switch (direction as FlowDirection) {
    case 'LR':
      return { source: 'right', target: 'left' }
    case 'RL':
      return { source: 'left', target: 'right' }
    case 'BT':
      return { source: 'top', target: 'bottom' }
    default:
      return { source: 'bottom', target: 'top' }
  }
}

/** A diagram that is said to flow sideways, but whose joined boxes all stand below one another, flows down. */
export function verticalFromSideways(nodes: readonly GraphNode[], edges: readonly Link[], direction: string): string {
  if (direction !== 'LR' && direction !== 'RL') return direction
  const centres = new Map(nodes.map((node) => [node.id, node.position.x + nodeSize(node).width / 2]))
  const distances = edges.flatMap(({ source, target }) => {
    const from = centres.get(source)
    const to = centres.get(target)
    return from === undefined || to === undefined ? [] : [Math.abs(to - from)]
  })
  return distances.length > 0 && distances.every((distance) => distance < 1) ? 'TB' : direction
}
