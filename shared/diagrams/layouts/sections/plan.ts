/*
 * Splits a graph's stages into consecutive sections, choosing the number of sections and the
 * direction that score best for the frame. Once the stages are known, the work is done on stage
 * indexes and measured sizes, without running the layout engine. For each count, chooseCuts picks
 * the cuts, estimate sizes the outcome in each direction, and the zoom is divided by a penalty for
 * cut lines. Box ids are read back from the winning cuts at the end.
 */
import type { Link, Size, SizedNode } from '../graph'
import { layersOf, stagesOf } from '../links'
import { fitZoom, largest, staggerStep } from '../measures'

/** How sections stand: side by side, below one another, or below one another in steps to the right. */
export type SectionDirection = 'columns' | 'rows' | 'cascade'

interface SectionPlan {
  readonly direction: SectionDirection
  /**
   * The zoom for the estimated size, before the penalty; the arranged sections can come out at
   * another size.
   */
  readonly fitZoom: number
  /** The boxes of each section, stage by stage. */
  readonly sections: readonly (readonly string[])[]
}

export const SECTION_GAP = 160

const MOST_SECTIONS = 16
/** How far from its ideal place a cut may lie, as a part of a section's length. */
const CUT_RADIUS = 0.35
/**
 * Two cut lines divide the zoom by 1.06, so a split that cuts more lines must show clearly larger
 * to win.
 */
const PENALTY_PER_CUT_LINE = 0.03
const LAYER_GAP = 70
const NODE_GAP = 36

interface SectionOptions {
  /** Those to choose from. */
  readonly directions?: readonly SectionDirection[]
  readonly gap?: number
}

/** Cuts the stages of a graph into sections that fill the frame, where few lines are cut. */
export function planSections(
  nodes: readonly SizedNode[],
  edges: readonly Link[],
  frame: Size,
  { directions = ['columns'], gap = SECTION_GAP }: SectionOptions = {},
): SectionPlan {
  const layerOf = layersOf(
    nodes.map(({ id }) => id),
    edges,
  )
  const layers = stagesOf(nodes, layerOf)
  // Indexed by stage: entry i counts the lines that a cut after stage i would sever.
  const cutLines = linesBelowEachLayer(layers.length, edges, layerOf)
  const measured = layers.map(measureLayer)
  let best: { plan: Omit<SectionPlan, 'sections'>; cuts: readonly number[]; score: number } | undefined
  for (let count = 1; count <= Math.min(layers.length, MOST_SECTIONS); count += 1) {
    const cuts = chooseCuts(layers.length, count, cutLines)
    // A line that crosses two cuts is counted at both.
    const penalty = 1 + PENALTY_PER_CUT_LINE * cuts.reduce((sum, cut) => sum + (cutLines[cut] ?? 0), 0)
    for (const direction of directions) {
      const { width, height } = estimate(sectionsBetween(measured, cuts), direction, gap)
      const zoom = fitZoom(width, height, frame)
      // The comparison is strict, so on a tie the smaller count stays, and within a count the
      // direction listed first.
      if (!best || zoom / penalty > best.score) {
        best = { plan: { direction, fitZoom: zoom }, cuts, score: zoom / penalty }
      }
    }
  }
  // Reached when there are no stages, as for a graph in which no box has a line.
  if (!best) return { direction: directions[0] ?? 'columns', fitZoom: fitZoom(0, 0, frame), sections: [] }
  const sections = sectionsBetween(layers, best.cuts).map((section) => section.flat().map(({ id }) => id))
  return { ...best.plan, sections }
}

/** The stages between the cuts. A cut lies after the stage it names. */
function sectionsBetween<Layer>(layers: readonly Layer[], cuts: readonly number[]): (readonly Layer[])[] {
  // Cuts 3 and 7 in 12 stages give the ends 4, 8 and 12, hence the slices 0 to 4, 4 to 8 and 8 to
  // 12.
  const ends = [...cuts.map((cut) => cut + 1), layers.length]
  return ends.map((end, index) => layers.slice(ends[index - 1] ?? 0, end))
}

/**
 * Notes a change where a line starts and ends, then sums once, instead of visiting each stage a
 * line passes. A line from stage 0 to stage 3 adds 1 at 0 and takes it away at 3, giving 1, 1, 1,
 * 0.
 */
function linesBelowEachLayer(count: number, edges: readonly Link[], layerOf: ReadonlyMap<string, number>): number[] {
  const changes = Array.from({ length: count + 1 }, () => 0)
  for (const { source, target } of edges) {
    const from = layerOf.get(source)
    const to = layerOf.get(target)
    // Lines within a stage or back to an earlier one do not count towards a cut.
    if (from === undefined || to === undefined || from >= to) continue
    changes[from] = (changes[from] ?? 0) + 1
    changes[to] = (changes[to] ?? 0) - 1
  }
  let lines = 0
  return changes.slice(0, count).map((change) => {
    lines += change
    return lines
  })
}

/**
 * Looks for each cut near its even place. For 12 stages in 3 sections the length is 4, the radius
 * 1 and the ideal cuts 3 and 7, so the first is sought from 2 to 4.
 */
function chooseCuts(layers: number, sections: number, cutLines: readonly number[]): readonly number[] {
  const length = layers / sections
  const radius = Math.max(1, Math.floor(CUT_RADIUS * length))
  const cuts: number[] = []
  for (let section = 1; section < sections; section += 1) {
    const ideal = Math.round(section * length) - 1
    // Starting after the previous cut keeps cuts ascending and sections from being empty; stopping
    // at layers - 2 leaves a stage for the last one.
    const first = Math.max(ideal - radius, (cuts.at(-1) ?? -1) + 1)
    const last = Math.min(ideal + radius, layers - 2)
    let best: number | undefined
    for (let cut = first; cut <= last; cut += 1) {
      if (best === undefined || isBetterCut(cut, best, ideal, cutLines)) best = cut
    }
    // The range can be empty: with 4 stages in 4 sections, a second cut at 2 leaves no room for a
    // third. The result then has fewer sections than asked for.
    if (best !== undefined) cuts.push(best)
  }
  return cuts
}

/**
 * Fewer cut lines come first, and nearness to the ideal place decides between equals. When both
 * are equal the earlier cut stays.
 */
function isBetterCut(cut: number, best: number, ideal: number, cutLines: readonly number[]): boolean {
  const fewer = (cutLines[best] ?? 0) - (cutLines[cut] ?? 0)
  return fewer > 0 || (fewer === 0 && Math.abs(cut - ideal) < Math.abs(best - ideal))
}

/** What a stage takes, with its boxes side by side (`wide`) or below one another (`high`). */
interface MeasuredLayer {
  readonly wide: Size
  readonly high: Size
}

function measureLayer(layer: readonly SizedNode[]): MeasuredLayer {
  const widths = layer.map(({ width }) => width)
  const heights = layer.map(({ height }) => height)
  // Gaps lie between boxes only: two widths of 240 take 240 + 240 + 36 = 516.
  const inLine = (extents: readonly number[]) =>
    extents.reduce((sum, extent) => sum + extent, 0) + NODE_GAP * (extents.length - 1)
  return {
    wide: { width: inLine(widths), height: largest(heights) },
    high: { width: largest(widths), height: inLine(heights) },
  }
}

/**
 * Length runs along the flow inside a section, breadth across it. Breadths and gaps add up over
 * the sections, while the longest section sets the other extent. Four stages of 240 in a row are 4
 * * 240 + 3 * 70 = 1170 long.
 */
function estimate(sections: readonly (readonly MeasuredLayer[])[], direction: SectionDirection, gap: number): Size {
  const isColumns = direction === 'columns'
  const sizes = sections.map((section) => {
    const lengths = section.map(({ wide, high }) => (isColumns ? wide.height : high.width))
    const breadths = section.map(({ wide, high }) => (isColumns ? wide.width : high.height))
    const length = lengths.reduce((sum, extent) => sum + extent, 0) + LAYER_GAP * (section.length - 1)
    return { length, breadth: largest(breadths) }
  })
  const longest = largest(sizes.map(({ length }) => length))
  const total = sizes.reduce((sum, { breadth }) => sum + breadth, 0) + gap * (sizes.length - 1)
  if (isColumns) return { width: total, height: longest }
  // The last section is shifted by one step less than there are sections, which widens the whole
  // by that much.
  const steps = direction === 'cascade' ? staggerStep(longest, sizes.length) * (sizes.length - 1) : 0
  return { width: longest + steps, height: total }
}
