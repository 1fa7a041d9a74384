import type { Point, Positions, Size, SizedNode } from '../graph'
import { CLEARLY_BETTER, fitZoom, largest, smallest } from '../measures'

export interface OutlineRow extends SizedNode {
  /** How many boxes lead down to it. */
  readonly depth: number
  /** Boxes hang from it, and follow it. */
  readonly opensTeam: boolean
}

export interface OutlineSpacing {
  readonly indent: number
  readonly rowGap: number
  readonly columnGap: number
}

/** A piece of a layout, with places counted from its own corner. */
export interface Block extends Size {
  readonly at: Positions
}

const MOST_COLUMNS = 60

const within = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

export function treeSpacing(cardHeight: number): OutlineSpacing {
  const indent = within(Math.round(cardHeight * 0.45), 10, 32)
  return {
    indent,
    rowGap: within(Math.round(cardHeight / 7), 3, 24),
    columnGap: indent + Math.max(4, Math.round(indent / 4)),
  }
}

/** A box and all below it as the rows of an outline. */
export function flattenTree(
  root: string,
  children: ReadonlyMap<string, readonly string[]>,
  sizes: ReadonlyMap<string, SizedNode>,
): readonly OutlineRow[] {
  const rows: OutlineRow[] = []
  const ahead = [{ id: root, depth: 0 }]
  for (let next = ahead.pop(); next; next = ahead.pop()) {
    const { id, depth } = next
    const below = children.get(id) ?? []
    const { width = 0, height = 0 } = sizes.get(id) ?? {}
    rows.push({ id, depth, width, height, opensTeam: below.length > 0 })
    for (const child of below.toReversed()) ahead.push({ id: child, depth: depth + 1 })
  }
  return rows
}

/** Rows below one another, each indented by its depth. */
function indentColumn(rows: readonly OutlineRow[], { indent, rowGap }: Omit<OutlineSpacing, 'columnGap'>): Block {
  const at = new Map<string, Point>()
  let y = 0
  for (const { id, depth, height } of rows) {
    at.set(id, { x: depth * indent, y })
    y += height + rowGap
  }
  const width = largest(
    rows.map((row) => row.depth * indent + row.width),
    0,
  )
  return { at, width, height: Math.max(y - rowGap, 0) }
}

/** The rows as an outline of their own, however deep they were taken from. */
export function columnOf(rows: readonly OutlineRow[], spacing: OutlineSpacing): Block {
  const shallowest = smallest(rows.map(({ depth }) => depth))
  return indentColumn(
    rows.map((row) => ({ ...row, depth: row.depth - shallowest })),
    spacing,
  )
}

/** A column never ends on rows that open a team, unless it would be left empty. Answers how many of the rows it keeps. */
export function rowsToKeep(rows: readonly OutlineRow[]): number {
  let kept = rows.length
  while (kept > 1 && rows[kept - 1]?.opensTeam) kept -= 1
  return kept
}

/** The rows in columns no higher than the limit, side by side. */
export function splitRowsIntoColumns(rows: readonly OutlineRow[], limit: number, spacing: OutlineSpacing): Block {
  const columns: OutlineRow[][] = []
  let column: OutlineRow[] = []
  let used = 0
  for (const row of rows) {
    if (column.length > 0 && used + row.height > limit) {
      const taken = column.splice(rowsToKeep(column))
      columns.push(column)
      column = taken
      used = taken.reduce((sum, { height }) => sum + height + spacing.rowGap, 0)
    }
    column.push(row)
    used += row.height + spacing.rowGap
  }
  if (column.length > 0) columns.push(column)
  return sideBySide(
    columns.map((each) => columnOf(each, spacing)),
    spacing.columnGap,
  )
}

export function sideBySide(blocks: readonly Block[], gap: number): Block {
  const at = new Map<string, Point>()
  let left = 0
  for (const block of blocks) {
    for (const [id, { x, y }] of block.at) at.set(id, { x: x + left, y })
    left += block.width + gap
  }
  return {
    at,
    width: Math.max(left - gap, 0),
    height: largest(
      blocks.map(({ height }) => height),
      0,
    ),
  }
}

export const heightOfRows = (rows: readonly OutlineRow[], rowGap: number): number =>
  rows.reduce((sum, { height }) => sum + height + rowGap, -rowGap)

/** The rows in as many columns as can be shown largest. */
export function bestWrap(rows: readonly OutlineRow[], frame: Size, spacing: OutlineSpacing): Block {
  const tallest = largest(
    rows.map(({ height }) => height),
    0,
  )
  const total = heightOfRows(rows, spacing.rowGap)
  let best = splitRowsIntoColumns(rows, Math.max(tallest, total), spacing)
  for (let count = 2; count <= Math.min(rows.length, MOST_COLUMNS); count += 1) {
    const wrap = splitRowsIntoColumns(rows, Math.max(tallest, total / count), spacing)
    if (zoomOf(wrap, frame) > zoomOf(best, frame) * CLEARLY_BETTER) best = wrap
  }
  return best
}

export const zoomOf = ({ width, height }: Size, frame: Size): number => fitZoom(width, height, frame)
