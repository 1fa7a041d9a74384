import type { ElkNode, ElkPort } from 'elkjs/lib/elk-api'
import type { Link, Positions, SizedNode } from '../graph'
import { layersOf, parentLists } from '../links'
import { largest } from '../measures'
import { placeInLayers } from './layers-without-engine'
import { loadLayoutEngine } from './load'
import { algorithmOf, type EngineSettings, isLayered, SETTING } from './settings'

export interface EngineNode extends SizedNode {
  readonly ports?: readonly ElkPort[]
  readonly settings?: EngineSettings
}

export interface EngineEdge extends Link {
  /** How far below the top of its box the line leaves or arrives. */
  readonly sourceOffset?: number | undefined
  readonly targetOffset?: number | undefined
  /** Part of the path that should read as one straight line. */
  readonly isMain?: boolean
  /** The ports that the line keeps to, where it has any. */
  readonly ports?: { readonly source: string; readonly target: string }
}

/** From here on, keeping the order of the boxes and finding the best heights takes the engine minutes. */
export const LARGE_GRAPH = 300
/** Beyond this all takes it minutes, and a long chain exceeds its stack. */
const LARGEST_GRAPH = 2500
/** A tree with more boxes below each other takes four times as long for twice as many. */
const DEEPEST_TREE = 500

const MAIN_EDGE = { [SETTING.straightness]: '10' }

/** Leads to all starts of a radial layout, which places only what hangs from the first one. */
const UNSEEN_START = 'unseen-start'

/** One run of the engine. It is never begun once the signal says that nobody waits for it any more. */
export async function runLayoutEngine(
  nodes: readonly EngineNode[],
  edges: readonly EngineEdge[],
  settings: EngineSettings,
  signal?: AbortSignal,
): Promise<Positions> {
  // Packing arranges many branches of one box, which need no engine.
  if (nodes.length <= 1) return new Map(nodes.map(({ id }) => [id, { x: 0, y: 0 }]))
  if (nodes.length > LARGEST_GRAPH || isTooDeep(nodes, edges, settings)) return placeInLayers(nodes, edges, settings)
  const engine = await loadLayoutEngine()
  const { children = [] } = await engine.layout(engineGraph(nodes, edges, settings), signal)
  return new Map(
    nodes.flatMap(({ id }, index) => {
      const { x, y } = children[index] ?? {}
      return x === undefined || y === undefined ? [] : [[id, { x, y }]]
    }),
  )
}

function isTooDeep(nodes: readonly EngineNode[], edges: readonly EngineEdge[], settings: EngineSettings): boolean {
  if (algorithmOf(settings) !== 'mrtree' || nodes.length <= DEEPEST_TREE) return false
  const ids = nodes.map(({ id }) => id)
  return largest(layersOf(ids, edges).values()) >= DEEPEST_TREE
}

/** The boxes are numbered, so that no id means anything to the engine. */
function engineGraph(nodes: readonly EngineNode[], edges: readonly EngineEdge[], settings: EngineSettings): ElkNode {
  const names = new Map(nodes.map(({ id }, index) => [id, `n${index}`]))
  const lines = edges.flatMap(({ source, target, isMain, ports }) => {
    const from = names.get(source)
    const to = names.get(target)
    return from && to ? [{ from: ports?.source ?? from, to: ports?.target ?? to, isMain }] : []
  })
  const children = nodes.map(({ width, height, ports, settings: own }, index) => ({
    id: `n${index}`,
    width,
    height,
    ...(ports && { ports: [...ports] }),
    ...(own && { layoutOptions: { ...own } }),
  }))
  if (algorithmOf(settings) === 'radial') {
    const entered = new Set(lines.map(({ to }) => to))
    const starts = children.filter(({ id }) => !entered.has(id))
    if (starts.length > 1) {
      children.push({ id: UNSEEN_START, width: 0, height: 0 })
      for (const { id } of starts) lines.push({ from: UNSEEN_START, to: id, isMain: false })
    }
  }
  return {
    id: 'root',
    layoutOptions: { ...affordable(settings, nodes.length, edges) },
    children,
    edges: lines.map(({ from, to, isMain }, index) => ({
      id: `e${index}`,
      sources: [from],
      targets: [to],
      ...(isMain && { layoutOptions: MAIN_EDGE }),
    })),
  }
}

/** The settings as far as a graph of so many boxes can afford them. */
export function affordable(settings: EngineSettings, boxes: number, links: readonly Link[]): EngineSettings {
  if (boxes < LARGE_GRAPH || !isLayered(settings)) return settings
  return {
    ...settings,
    [SETTING.modelOrder]: 'NONE',
    ...(isForest(links) ? FOREST_PLACEMENT : LARGE_PLACEMENT),
    // Canvases find the ways of lines themselves. With steps and corners the engine would spend most of its time on them.
    [SETTING.lineShape]: 'POLYLINE',
  }
}

/** Quick, and it puts each box over those below it. Where boxes have several parents it takes three times the room. */
const FOREST_PLACEMENT = { [SETTING.placement]: 'BRANDES_KOEPF', [SETTING.straightening]: 'NONE' }
/** Boxes are moved by nearly as much as their lines pull, or they would take ten times as many rounds to come to rest. */
const LARGE_PLACEMENT = { [SETTING.placement]: 'LINEAR_SEGMENTS', [SETTING.dampening]: '0.9' }

const isForest = (links: readonly Link[]): boolean =>
  [...parentLists(links).values()].every((parents) => new Set(parents).size === 1)
