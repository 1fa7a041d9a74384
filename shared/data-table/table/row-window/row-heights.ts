/** Rows of one height, of which some are followed by an opened part of another height. */
export interface RowHeights {
  readonly count: number
  /** In pixels. */
  readonly rowHeight: number
  /** In pixels, by the place of the row above. */
  readonly opened: ReadonlyMap<number, number>
}

/** How far the row's top lies below that of the first one. */
export function topOfRow({ rowHeight, opened }: RowHeights, place: number): number {
  let top = place * rowHeight
  for (const [above, height] of opened) if (above < place) top += height
  return top
}

export const heightOfRows = (heights: RowHeights): number => topOfRow(heights, heights.count)

/** The row that lies so far below the top of the first one. */
export function rowAtHeight({ count, rowHeight, opened }: RowHeights, top: number): number {
  let left = top
  let [place, passed] = [0, 0]
  for (const [above, height] of [...opened].sort(([one], [other]) => one - other)) {
    const end = (above + 1 - passed) * rowHeight
    if (left < end) break
    place = passed = above + 1
    left -= end + height
    // Within the opened part itself, its row is still there.
    if (left < 0) return above
  }
  return Math.min(Math.max(0, place + Math.floor(left / rowHeight)), Math.max(0, count - 1))
}
