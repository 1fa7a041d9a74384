import { heightOfRows, type RowHeights, rowAtHeight, topOfRow } from './row-heights'

/** What stands below one another: rows that are drawn, and the room of those that aren't. */
type RowStretch =
  | { readonly kind: 'rows'; readonly from: number; readonly to: number }
  | { readonly kind: 'gap'; readonly from: number; readonly height: number }

export interface RowView {
  /** How far the rows are scrolled, in pixels. */
  readonly offset: number
  readonly height: number
}

/** Rows beyond each edge: what a quick scroll reaches before the next ones are drawn. */
const BEYOND_EDGE = 6

export interface DrawnRange {
  readonly from: number
  /** The place after the last one. */
  readonly to: number
}

export function rowWindow(heights: RowHeights, { offset, height }: RowView): DrawnRange {
  const { count } = heights
  if (count === 0) return { from: 0, to: 0 }
  // A table that has lost rows may still be scrolled beyond its end.
  const top = Math.min(Math.max(0, offset), Math.max(0, heightOfRows(heights) - height))
  return {
    from: Math.max(0, rowAtHeight(heights, top) - BEYOND_EDGE),
    to: Math.min(count, rowAtHeight(heights, top + Math.max(0, height - 1)) + 1 + BEYOND_EDGE),
  }
}

/** The rows in view, and those that have to stay, each in its place. */
export function stretchesOf(heights: RowHeights, range: DrawnRange, kept: readonly number[]): readonly RowStretch[] {
  const places = kept.filter(
    (place) => place >= 0 && place < heights.count && (place < range.from || place >= range.to),
  )
  const drawn = [range, ...[...new Set(places)].map((place) => ({ from: place, to: place + 1 }))]
    .filter(({ from, to }) => to > from)
    .sort((one, other) => one.from - other.from)
  const stretches: RowStretch[] = []
  let end = 0
  const leaveRoom = (to: number) => {
    const height = topOfRow(heights, to) - topOfRow(heights, end)
    if (height > 0) stretches.push({ kind: 'gap', from: end, height })
  }
  for (const { from, to } of drawn) {
    leaveRoom(from)
    stretches.push({ kind: 'rows', from, to })
    end = to
  }
  leaveRoom(heights.count)
  return stretches
}
