/*
 * Places a graph in stages by plain arithmetic, without the layout engine. Boxes that no line
 * joins are split off first; the others are laid out stage by stage along the direction of the
 * settings, each stage centred on zero across it. The order within a stage follows the centres of
 * parents placed before, so stages must be handled from first to last.
 */
import type { Link, Point, Positions, SizedNode } from '../graph'
import { layersOf, linksWithin, parentLists, stagesOf } from '../links'
import { DEFAULT_FRAME, largest, packGrid, placedBounds } from '../measures'
import { directionOf, type EngineSettings, isSideways, SETTING } from './settings'

const USUAL_GAP = 56

/**
 * The fallback also applies to a gap of 0, since `||` passes over it as it does over NaN.
 */
const gapIn = (settings: EngineSettings, name: string): number => Number.parseFloat(settings[name] ?? '') || USUAL_GAP

/**
 * For graphs that are too large for the engine: each stage in a line of its own, and in it each box near those that lead
 * to it. Boxes without lines come after the rest, in a grid.
 */
export function placeInLayers(
  nodes: readonly SizedNode[],
  links: readonly Link[],
  settings: EngineSettings,
): Positions {
  const lines = linksWithin(
    nodes.map(({ id }) => id),
    links,
  )
  const joined = new Set(lines.flatMap(({ source, target }) => [source, target]))
  const connected = nodes.filter(({ id }) => joined.has(id))
  const alone = nodes.filter(({ id }) => !joined.has(id))
  const placed = placeStages(connected, lines, settings)
  if (alone.length === 0) return placed
  const { x, width } = placedBounds(placed, connected)
  const offset = connected.length === 0 ? 0 : x + width + gapIn(settings, SETTING.betweenLayers)
  return new Map([...placed, ...packGrid(alone, { beside: true, offset, frame: DEFAULT_FRAME })])
}

function placeStages(nodes: readonly SizedNode[], links: readonly Link[], settings: EngineSettings): Positions {
  const layerOf = layersOf(
    nodes.map(({ id }) => id),
    links,
  )
  const parents = parentLists(links)
  const sideways = isSideways(settings)
  const isReversed = ['LEFT', 'UP'].includes(directionOf(settings))
  // Filled while stages are placed. In a circle of lines a parent may come later and have no
  // centre yet; `meanOf` leaves it out.
  const centres = new Map<string, number>()
  const positions = new Map<string, Point>()
  let along = 0
  for (const stage of stagesOf(nodes, layerOf)) {
    const nearParents = new Map(stage.map(({ id }) => [id, meanOf(parents.get(id) ?? [], centres)]))
    // Boxes without placed parents count as 0, and equal values keep the order of the nodes, as
    // the sort is stable.
    const sorted = stage.toSorted((one, other) => (nearParents.get(one.id) ?? 0) - (nearParents.get(other.id) ?? 0))
    const gap = gapIn(settings, SETTING.nodeToNode)
    // Starting at -gap leaves out the gap after the last box: three boxes of 40 with gaps of 12
    // make 144.
    const breadth = sorted.reduce((sum, node) => sum + (sideways ? node.height : node.width) + gap, -gap)
    const depth = largest(stage.map((node) => (sideways ? node.width : node.height)))
    // Reversed stages grow towards negative values: with depths of 100 and a gap of 56 they start
    // at -100 and -256.
    const start = isReversed ? -along - depth : along
    let across = -breadth / 2
    for (const { id, width, height } of sorted) {
      const extent = sideways ? height : width
      positions.set(id, sideways ? { x: start, y: across } : { x: across, y: start })
      centres.set(id, across + extent / 2)
      across += extent + gap
    }
    along += depth + gapIn(settings, SETTING.betweenLayers)
  }
  return positions
}

function meanOf(ids: readonly string[], centres: ReadonlyMap<string, number>): number {
  const known = ids.flatMap((id) => centres.get(id) ?? [])
  return known.length === 0 ? 0 : known.reduce((sum, centre) => sum + centre, 0) / known.length
}
