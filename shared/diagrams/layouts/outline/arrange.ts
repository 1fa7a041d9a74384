/*
 * Turns a forest of boxes into places for an indented outline. The shape `columns` wraps the rows
 * of the whole forest at once; the other shapes split each team at many column heights, pack the
 * resulting blocks and keep the candidate that can be shown largest. Where parts of the frame are
 * covered, the same arrangement runs again for a series of smaller frames, and `keepOutZoom`
 * judges each result. A later candidate replaces the best one only if its zoom exceeds that one's
 * by the factor `CLEARLY_BETTER`, so the order of the tries decides near ties.
 */
import type { Frame, Link, Point, Positions, Size, SizedNode } from '../graph'
import { CLEARLY_BETTER, largest, median, READABLE_ZOOM, spreadEvenly } from '../measures'
import { DEFAULT_NODE_SIZE } from '../node-facts'
import { balanceColumns, shelfPack } from './blocks'
import { type Forest, forestOf } from './forest'
import { coveredParts, keepOutZoom, searchColumnsAroundKeepOut } from './keep-out'
import {
  type Block,
  bestWrap,
  columnOf,
  flattenTree,
  heightOfRows,
  type OutlineRow,
  type OutlineSpacing,
  splitRowsIntoColumns,
  treeSpacing,
  zoomOf,
} from './rows'

/** One outline that flows through columns; or each team as a block, on shelves (`rows`) or in columns (`packed`). */
export type OutlineShape = 'columns' | 'rows' | 'packed'

/**
 * Counts the shares of the total height that are tried, and also caps the list of heights once
 * there are many blocks.
 */
const COLUMN_HEIGHTS = 40
/** From so many blocks on, only some of the heights and widths are tried. All would be billions of steps. */
const MANY_BLOCKS = 60
const MOST_WIDTHS = 400

interface OutlineOptions extends Partial<OutlineSpacing> {
  readonly shape: OutlineShape
  readonly frame: Frame
}

interface Outline {
  readonly forest: Forest
  readonly sizes: ReadonlyMap<string, SizedNode>
  readonly shape: OutlineShape
  readonly spacing: OutlineSpacing
}

/** A tree as an indented outline that fills the frame, clear of what covers it; nothing when the graph is no tree. */
export function arrangeOutline(
  nodes: readonly SizedNode[],
  edges: readonly Link[],
  { shape, frame, ...given }: OutlineOptions,
): Positions | undefined {
  // An empty graph gets an empty map, since `undefined` tells the caller that the edges form no
  // tree.
  if (nodes.length === 0) return new Map()
  const forest = forestOf(
    nodes.map(({ id }) => id),
    edges,
  )
  if (!forest) return undefined
  const sizes = new Map(nodes.map((node) => [node.id, node]))
  // Gaps that aren't given follow the median height, so a few very tall boxes hardly change them.
  const usual = treeSpacing(median(nodes.map(({ height }) => height)) ?? DEFAULT_NODE_SIZE.height)
  const spacing = {
    indent: given.indent ?? usual.indent,
    rowGap: given.rowGap ?? usual.rowGap,
    columnGap: given.columnGap ?? usual.columnGap,
  }
  const outline: Outline = { forest, sizes, shape, spacing }
  const covered = coveredParts(frame)
  if (covered.length === 0) return arrangeOutlineTree(outline, frame).at

  // From the highest covered edge down to the frame's bottom: in a frame 760 high, covers that
  // begin at 700 and 640 give 120.
  const reach = largest(
    covered.map((box) => frame.height - box.y),
    0,
  )
  return (bestClearOutline(outline, frame, reach) ?? lowered(outline, frame, reach)).at
}

/**
 * Plans for a frame that ends higher up. The height stays at least 1, even where the cover reaches
 * the frame's top.
 */
const lowered = (outline: Outline, frame: Frame, by: number): Block =>
  arrangeOutlineTree(outline, { width: frame.width, height: Math.max(frame.height - by, 1) })

function bestClearOutline(outline: Outline, frame: Frame, reach: number): Block | undefined {
  let best: { layout: Block; zoom: number } | undefined
  // A layout for which `keepOutZoom` finds no zoom is passed over. If that happens to all of them,
  // the caller falls back to the outline lowered by the full reach.
  const judge = (layout: Block | undefined) => {
    const zoom = layout && keepOutZoom(layout, outline.sizes, frame)
    if (layout && zoom !== undefined && (!best || zoom > best.zoom * CLEARLY_BETTER)) best = { layout, zoom }
  }
  if (outline.shape === 'columns') {
    judge(searchColumnsAroundKeepOut(allRows(outline), frame, outline.spacing))
  }
  // Eleven heights, from the full frame to one without the whole reach, and ten widths, from 97.5%
  // down to 75%. With a reach of 120 and a width of 1200, step 5 tries 60 less height, then a
  // width of 1050. Step 0 has no width of its own, as it would repeat the full frame.
  for (let step = 0; step <= 10; step += 1) {
    judge(lowered(outline, frame, (reach * step) / 10))
    if (step > 0) judge(arrangeOutlineTree(outline, { width: frame.width * (1 - step / 40), height: frame.height }))
  }
  return best?.layout
}

const allRows = ({ forest, sizes }: Outline): readonly OutlineRow[] =>
  forest.roots.flatMap((root) => flattenTree(root, forest.children, sizes))

function arrangeOutlineTree(outline: Outline, frame: Size): Block {
  const { forest, sizes, shape, spacing } = outline
  if (shape === 'columns') return bestWrap(allRows(outline), frame, spacing)

  // A single root becomes the head at the origin and its children lead the teams. With several
  // roots there is no head, and each root leads a team itself.
  const [root, ...otherRoots] = forest.roots
  const head = root !== undefined && otherRoots.length === 0 ? sizes.get(root) : undefined
  const tops = head ? (forest.children.get(head.id) ?? []) : forest.roots
  const at = new Map<string, Point>(head && [[head.id, { x: 0, y: 0 }]])
  const teams = tops.map((top) => flattenTree(top, forest.children, sizes))
  // The teams begin below the head: a height of 92, a row gap of 10 and an indent of 32 give 92 +
  // max(20, 32) = 124.
  const top = head ? head.height + Math.max(2 * spacing.rowGap, spacing.indent) : 0
  const packed = packTeams(teams, { shape, spacing, frame, top, leastWidth: head?.width ?? 0 })
  // A root without children has no teams to pack, so the outline is just its own box.
  if (!packed) return { at, width: head?.width ?? 0, height: head?.height ?? 0 }
  const corners = packed.corners()
  // Places within a block count from the block's own corner, so they are moved by where that
  // corner landed.
  for (const [index, block] of packed.blocks.entries()) {
    const corner = corners[index] ?? { x: 0, y: top }
    for (const [id, { x, y }] of block.at) at.set(id, { x: x + corner.x, y: y + corner.y })
  }
  return { at, width: packed.width, height: packed.height }
}

type Teams = readonly (readonly OutlineRow[])[]

interface TeamOptions {
  readonly shape: OutlineShape
  readonly spacing: OutlineSpacing
  readonly frame: Size
  readonly top: number
  /** The root stands above the teams, and takes so much. */
  readonly leastWidth: number
}

interface Candidate extends Size {
  readonly blocks: readonly Block[]
  /** Where each block's corner stands. */
  corners(): readonly Point[]
}

/** The teams as they are read best; nothing without teams. */
function packTeams(teams: Teams, options: TeamOptions): Candidate | undefined {
  if (teams.length === 0) return undefined
  const { shape, spacing, frame } = options
  let seenLargest: Candidate | undefined
  let shortestReadable: Candidate | undefined
  for (const height of columnHeights(teams, spacing)) {
    const blocks = teams.map((team) => splitRowsIntoColumns(team, height, spacing))
    for (const candidate of shape === 'packed' ? [inColumns(blocks, options)] : onShelves(blocks, options)) {
      if (!seenLargest || zoomOf(candidate, frame) > zoomOf(seenLargest, frame) * CLEARLY_BETTER) {
        seenLargest = candidate
      }
      // Only the width counts here, because a chart that is too high can still be scrolled at a
      // readable zoom.
      const isReadable = candidate.width <= frame.width / READABLE_ZOOM
      if (isReadable && (!shortestReadable || isShorter(candidate, shortestReadable))) shortestReadable = candidate
    }
  }
  // What can't be read when seen whole is better read at its full size, and scrolled.
  const isTooSmall = shape === 'rows' && seenLargest && zoomOf(seenLargest, frame) < READABLE_ZOOM
  // Shelves fall back to the shortest readable candidate; if no candidate is narrow enough, the
  // one seen largest stays.
  return (isTooSmall && shortestReadable) || seenLargest
}

function inColumns(blocks: readonly Block[], { spacing, frame, top, leastWidth }: TeamOptions): Candidate {
  const { corners, ...size } = balanceColumns(blocks, { frame, gap: spacing.columnGap, top, leastWidth })
  return { ...size, blocks, corners: () => corners }
}

function* onShelves(blocks: readonly Block[], { spacing, top, leastWidth }: TeamOptions): Generator<Candidate> {
  const place = { gap: spacing.columnGap, top }
  for (const limit of shelfWidths(blocks, place.gap)) {
    const { width, height } = shelfPack(blocks, limit, place)
    // Packs the same blocks a second time to collect the corners. This runs only for the candidate
    // that wins, so the many others cost no lists of points.
    const corners = () => {
      const found: Point[] = []
      shelfPack(blocks, limit, place, (x, y) => found.push({ x, y }))
      return found
    }
    yield { width: Math.max(width, leastWidth), height, blocks, corners }
  }
}

/**
 * Heights within 0.5 count as equal, and then the wider one wins: 900 × 500 comes before 800 ×
 * 500.3.
 */
const isShorter = (one: Size, other: Size): boolean =>
  Math.abs(one.height - other.height) <= 0.5 ? one.width > other.width : one.height < other.height

function columnHeights(teams: Teams, spacing: OutlineSpacing): readonly number[] {
  const rows = teams.flat()
  const tallest = largest(rows.map(({ height }) => height))
  const total = heightOfRows(rows, spacing.rowGap)
  // No column may be lower than the tallest row. A total of 1200 gives 1200, 600, 400 and so on,
  // but with a tallest row of 92 each share from the fourteenth on is 92, and the Set below drops
  // the repeats.
  const shares = Array.from({ length: COLUMN_HEIGHTS }, (_, index) => Math.max(tallest, total / (index + 1)))
  const whole = teams.map((team) => columnOf(team, spacing).height)
  // In columns higher than the highest team all teams stay whole, as they do in columns of just that height.
  const highest = largest(whole)
  const heights = [...new Set([...shares, ...whole].map((height) => Math.min(height, highest)))]
  if (teams.length < MANY_BLOCKS) return heights
  return spreadEvenly(
    heights.toSorted((one, other) => one - other),
    COLUMN_HEIGHTS,
  )
}

/** What neighbouring blocks take side by side. */
function shelfWidths(blocks: readonly Block[], gap: number): readonly number[] {
  // Each run of neighbours gives a width, so 59 blocks give up to 1770 of them, and each is packed
  // once per column height.
  if (blocks.length >= MANY_BLOCKS) return evenWidths(blocks, gap)
  const widths = new Set<number>()
  for (const first of blocks.keys()) {
    // Starting at minus one gap lets the first block add only its width: blocks of 100 and 150
    // with a gap of 20 give 100, 270 and 150.
    let total = -gap
    for (const { width } of blocks.slice(first)) {
      total += gap + width
      widths.add(total)
    }
  }
  return [...widths]
}

function evenWidths(blocks: readonly Block[], gap: number): readonly number[] {
  const widest = largest(blocks.map(({ width }) => width))
  const total = blocks.reduce((sum, { width }) => sum + gap + width, -gap)
  // Both ends are included, hence the division by one less than the count. From a widest block of
  // 300 to a total of 4290, the widths go up in steps of 10. No limit is narrower than the widest
  // block.
  return Array.from({ length: MOST_WIDTHS }, (_, step) => widest + ((total - widest) * step) / (MOST_WIDTHS - 1))
}
