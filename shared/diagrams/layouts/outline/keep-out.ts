// Outlines that leave free what something else covers.
import type { Box, Frame, SizedNode } from '../graph'
import { fitZoom } from '../measures'
import { type Block, columnOf, type OutlineRow, type OutlineSpacing, rowsToKeep, sideBySide, zoomOf } from './rows'

const MARGIN = 4
const ROUNDING = 0.5
const ZOOM_STEP = 0.996
const MOST_REFINEMENTS = 3

/** Those parts of the frame that really are covered. */
export const coveredParts = ({ width, height, keepOut = [] }: Frame): readonly Box[] =>
  keepOut.filter(
    (box) =>
      box.width > 0 &&
      box.height > 0 &&
      box.x < width &&
      box.y < height &&
      box.x + box.width > 0 &&
      box.y + box.height > 0,
  )

const isNear = (start: number, end: number, from: number, to: number) => start < to + MARGIN && end > from - MARGIN

/** The zoom at which the layout is seen whole; nothing when it would then stand under a covered part. */
export function keepOutZoom(layout: Block, sizes: ReadonlyMap<string, SizedNode>, frame: Frame): number | undefined {
  if (layout.at.size === 0) return 1
  const zoom = zoomOf(layout, frame)
  const left = (frame.width - layout.width * zoom) / 2
  const top = (frame.height - layout.height * zoom) / 2
  const covered = coveredParts(frame)
  for (const [id, { x, y }] of layout.at) {
    const { width = 0, height = 0 } = sizes.get(id) ?? {}
    const isHit = covered.some(
      (box) =>
        isNear(left + x * zoom, left + (x + width) * zoom, box.x, box.x + box.width) &&
        isNear(top + y * zoom, top + (y + height) * zoom, box.y, box.y + box.height),
    )
    if (isHit) return undefined
  }
  return zoom
}

interface ScreenPlace {
  readonly zoom: number
  /** Where the first column begins on the screen. */
  readonly left: number
}

/** Columns from the top of the frame, each as long as what is covered below it allows; nothing when one has no room. */
function columnsAroundKeepOut(
  rows: readonly OutlineRow[],
  frame: Frame,
  spacing: OutlineSpacing,
  { zoom, left }: ScreenPlace,
): Block | undefined {
  const covered = coveredParts(frame)
  const columns: Block[] = []
  let start = left
  for (let from = 0; from < rows.length; ) {
    let limit = frame.height / zoom
    let fitting = rowsThatFit(rows, from, limit, spacing.rowGap)
    let column = columnOf(fitting, spacing)
    for (let refinement = 0; refinement < MOST_REFINEMENTS && fitting.length > 0; refinement += 1) {
      const below = covered.filter((box) => isNear(start, start + column.width * zoom, box.x, box.x + box.width))
      const lowered = Math.min(limit, ...below.map((box) => (box.y - MARGIN) / zoom))
      if (lowered === limit) break
      limit = lowered
      fitting = rowsThatFit(rows, from, limit, spacing.rowGap)
      column = columnOf(fitting, spacing)
    }
    if (fitting.length === 0) return undefined
    columns.push(column)
    start += (column.width + spacing.columnGap) * zoom
    from += fitting.length
  }
  return sideBySide(columns, spacing.columnGap)
}

function rowsThatFit(rows: readonly OutlineRow[], from: number, limit: number, rowGap: number): readonly OutlineRow[] {
  let used = 0
  let end = from
  for (let row = rows[end]; row && used + row.height <= limit; row = rows[end]) {
    used += row.height + rowGap
    end += 1
  }
  const fitting = rows.slice(from, end)
  return fitting.slice(0, rowsToKeep(fitting))
}

/** The largest columns that keep clear of what is covered; nothing when none do. */
export function searchColumnsAroundKeepOut(
  rows: readonly OutlineRow[],
  frame: Frame,
  spacing: OutlineSpacing,
): Block | undefined {
  const sizes = new Map(rows.map((row) => [row.id, row]))
  const area = rows.reduce((sum, row) => sum + (row.width + spacing.indent) * (row.height + spacing.rowGap), 0)
  const largestZoom = 1.1 * Math.sqrt((frame.width * frame.height) / Math.max(area, 1))
  for (let zoom = largestZoom; zoom > largestZoom / 4; zoom *= ZOOM_STEP) {
    const first = columnsAroundKeepOut(rows, frame, spacing, { zoom, left: 0 })
    if (!first || first.width * zoom > frame.width + ROUNDING) continue
    const own = fitZoom(first.width, first.height, frame)
    const left = (frame.width - first.width * own) / 2
    const rebuilt = columnsAroundKeepOut(rows, frame, spacing, { zoom: own, left })
    const clear = [rebuilt, first].find((layout) => layout && keepOutZoom(layout, sizes, frame) !== undefined)
    if (clear) return clear
  }
  return undefined
}
