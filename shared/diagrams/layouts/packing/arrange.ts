import { runEngineWithHandles } from '../engine/handles'
import { affordable, type EngineEdge, LARGE_GRAPH } from '../engine/run'
import { capSpacing, type EngineSettings, isSideways } from '../engine/settings'
import type { Point, Positions, Size, SizedNode } from '../graph'
import { CLEARLY_BETTER, fitZoom, placedBounds } from '../measures'
import { splitIntoBranches } from './branches'
import { PACKING_GAP, type Packing, packInLines } from './lines'

const LEAST_BOXES = 20
const DEEPEST_LEVEL = 4
/** A layout whose proportions are within so many times those of the frame is left as it is. */
const ASPECT_TOLERANCE = 2
const MOST_OF_ALL = 0.8
const OTHER_WIDTHS = [0.8, 0.65, 0.5, 1.25]

type EngineRun = (
  nodes: readonly SizedNode[],
  edges: readonly EngineEdge[],
  settings: EngineSettings,
) => Promise<Positions>

interface PackingTask {
  readonly settings: EngineSettings
  /** By what frame a packing is judged. */
  readonly judge: Size
  /** What the branches are packed into. */
  readonly box: Size
  readonly depth: number
  readonly run: EngineRun
  readonly isCascade: boolean
}

interface PackingOptions {
  /** Rows of branches step to the right. */
  readonly isCascade?: boolean
  readonly signal?: AbortSignal | undefined
}

/**
 * Arranges a graph with the engine. A large one that fans out comes out of it as a long thin strip, so it is cut into its
 * branches, which are then packed to fill the frame, if that can be shown larger.
 */
export async function arrangeWithPacking(
  nodes: readonly SizedNode[],
  edges: readonly EngineEdge[],
  asked: EngineSettings,
  frame: Size,
  { isCascade = false, signal }: PackingOptions = {},
): Promise<Positions> {
  // The branches of a large graph are many runs, so each has to do with what the whole can afford.
  const settings = affordable(asked, nodes.length, edges)
  const run = rememberedRuns(signal)
  const packInto = (box: Size) => packBranches(nodes, edges, { settings, judge: frame, box, depth: 0, run, isCascade })
  const zoomOf = (positions: Positions) => {
    const { width, height } = placedBounds(positions, nodes)
    return fitZoom(width, height, frame)
  }

  let best = await packInto(frame)
  if (best === (await run(nodes, edges, settings))) return best
  for (const factor of OTHER_WIDTHS) {
    const other = await packInto({ width: frame.width * factor, height: frame.height })
    if (zoomOf(other) > zoomOf(best) * CLEARLY_BETTER) best = other
  }
  return best
}

/** All trials of one arrangement share their runs. Each covers the lines among its boxes, so the boxes name it. */
function rememberedRuns(signal: AbortSignal | undefined): EngineRun {
  const runs = new Map<string, Promise<Positions>>()
  return (nodes, edges, settings) => {
    const key = JSON.stringify([settings, nodes.map(({ id }) => id)])
    const run = runs.get(key) ?? runEngineWithHandles(nodes, edges, settings, signal)
    runs.set(key, run)
    return run
  }
}

/** The plain layout of the engine, or its branches in rows or columns beside or below the start. */
async function packBranches(
  nodes: readonly SizedNode[],
  edges: readonly EngineEdge[],
  task: PackingTask,
): Promise<Positions> {
  const { judge, box, depth, run, isCascade } = task
  const plain = await run(nodes, edges, task.settings)
  if (nodes.length < LEAST_BOXES || depth >= DEEPEST_LEVEL) return plain
  const { width, height } = placedBounds(plain, nodes)
  const stretch = width / Math.max(height, 1) / (judge.width / Math.max(judge.height, 1))
  if (stretch >= 1 / ASPECT_TOLERANCE && stretch <= ASPECT_TOLERANCE) return plain
  const split = splitIntoBranches(nodes, edges)
  if (!split || isHardlySplit(split.branches, nodes.length)) return plain

  const settings = depth === 0 ? capSpacing(task.settings) : task.settings
  const linesOf = linesByBranch(split.branches, edges)
  const branches = await Promise.all(
    split.branches.map(async (branch, index) => {
      const inner = { settings, judge: box, box, depth: depth + 1, run, isCascade: false }
      const positions = await packBranches(branch, linesOf[index] ?? [], inner)
      return { positions, bounds: placedBounds(positions, branch) }
    }),
  )
  const { head } = split
  const isBeside = isSideways(settings)
  const withHead = (size: Size): Size => {
    if (!head) return size
    return isBeside
      ? { width: size.width + head.width + PACKING_GAP, height: Math.max(size.height, head.height) }
      : { width: Math.max(size.width, head.width), height: size.height + head.height + PACKING_GAP }
  }
  const packing = packInLines(
    branches.map(({ bounds }) => bounds),
    { judge, withHead, isCascade },
  )
  if (!packing || packing.score <= fitZoom(width, height, judge)) return plain

  const corner = cornerBeyond(head, isBeside)
  const positions = new Map<string, Point>(head && [[head.id, headPlace(head, packing, isBeside)]])
  for (const [index, { positions: inner, bounds }] of branches.entries()) {
    const slot = packing.slots[index]
    if (!slot) continue
    for (const [id, { x, y }] of inner) {
      positions.set(id, { x: x - bounds.x + slot.x + corner.x, y: y - bounds.y + slot.y + corner.y })
    }
  }
  return positions
}

/**
 * Whether nearly all boxes of a large graph lie in one branch. That is as long and thin as the whole, and arranging it
 * would take as long once more.
 */
const isHardlySplit = (branches: readonly (readonly SizedNode[])[], count: number): boolean =>
  count >= LARGE_GRAPH && branches.some(({ length }) => length > count * MOST_OF_ALL)

function linesByBranch(branches: readonly (readonly SizedNode[])[], edges: readonly EngineEdge[]) {
  const branchOf = new Map(branches.flatMap((branch, index) => branch.map(({ id }) => [id, index] as const)))
  const lines: EngineEdge[][] = branches.map(() => [])
  for (const edge of edges) {
    const branch = branchOf.get(edge.source)
    if (branch !== undefined && branch === branchOf.get(edge.target)) lines[branch]?.push(edge)
  }
  return lines
}

/** Where the branches begin. */
function cornerBeyond(head: SizedNode | undefined, isBeside: boolean): Point {
  if (!head) return { x: 0, y: 0 }
  return isBeside ? { x: head.width + PACKING_GAP, y: 0 } : { x: 0, y: head.height + PACKING_GAP }
}

/** Beside the middle of the first row, or above the middle of all. */
const headPlace = (head: SizedNode, packing: Packing, isBeside: boolean): Point =>
  isBeside
    ? { x: 0, y: Math.max(0, (packing.firstHeight - head.height) / 2) }
    : { x: (packing.width - head.width) / 2, y: 0 }
