// Two ways to pack the blocks of an outline.
import type { Point, Size } from '../graph'
import { CLEARLY_BETTER, largest } from '../measures'
import { type Block, zoomOf } from './rows'

const ROUNDING = 0.5

interface PackingPlace {
  /** Between blocks, in both directions. */
  readonly gap: number
  /** Where the blocks begin, below the root. */
  readonly top: number
}

export interface Packed extends Size {
  /** Where each block's corner stands. */
  readonly corners: readonly Point[]
}

/**
 * On shelves no wider than the limit. A low block goes under the one before it, where the shelf is high enough. Thousands
 * of limits are tried, so `place` hears of the corners only when they are wanted.
 */
export function shelfPack(
  blocks: readonly Size[],
  limit: number,
  { gap, top }: PackingPlace,
  place?: (x: number, y: number) => void,
): Size {
  let shelfTop = top
  let shelfWidth = -gap
  let shelfHeight = 0
  let widest = 0
  // The last stack of the last shelf.
  let left = 0
  let stackWidth = 0
  let stackHeight = 0
  for (const { width, height } of blocks) {
    const widened = shelfWidth + Math.max(0, width - stackWidth)
    const goesUnder = stackHeight > 0 && stackHeight + gap + height <= shelfHeight + ROUNDING && widened <= limit
    if (goesUnder) {
      place?.(left, shelfTop + stackHeight + gap)
      shelfWidth = widened
      stackWidth = Math.max(stackWidth, width)
      stackHeight += gap + height
    } else {
      if (stackHeight > 0 && shelfWidth + gap + width > limit) {
        shelfTop += shelfHeight + gap
        shelfWidth = -gap
        shelfHeight = 0
      }
      left = shelfWidth + gap
      place?.(left, shelfTop)
      shelfWidth = left + width
      shelfHeight = Math.max(shelfHeight, height)
      stackWidth = width
      stackHeight = height
    }
    widest = Math.max(widest, shelfWidth)
  }
  return { width: widest, height: shelfTop + shelfHeight }
}

interface BalanceOptions extends PackingPlace {
  readonly frame: Size
  readonly leastWidth: number
}

/** Dealt into columns of about one height, as many as can be shown largest. */
export function balanceColumns(blocks: readonly Block[], options: BalanceOptions): Packed {
  const { frame, gap, leastWidth } = options
  const narrowest = blocks.map(({ width }) => width).toSorted((one, other) => one - other)
  let best = dealInto(1, blocks, options)
  let leastTotal = narrowest[0] ?? 0
  for (let count = 2; count <= blocks.length; count += 1) {
    leastTotal += gap + (narrowest[count - 1] ?? 0)
    // With more columns it only gets wider, so none of them can be shown larger.
    if (frame.width / Math.max(leastTotal, leastWidth, 1) < zoomOf(best, frame)) break
    const dealt = dealInto(count, blocks, options)
    if (zoomOf(dealt, frame) > zoomOf(best, frame) * CLEARLY_BETTER) best = dealt
  }
  return best
}

/** Each block goes to the column that is lowest so far. */
function dealInto(count: number, blocks: readonly Block[], { gap, top, leastWidth }: BalanceOptions): Packed {
  const columns = Array.from({ length: count }, () => ({ bottom: top, width: 0, left: 0 }))
  const places = blocks.map(({ width, height }) => {
    const column = columns.reduce((lowest, one) => (one.bottom < lowest.bottom ? one : lowest))
    const y = column.bottom
    column.bottom += height + gap
    column.width = Math.max(column.width, width)
    return { column, y }
  })
  const filled = columns.filter(({ bottom }) => bottom > top)
  let left = 0
  for (const column of filled) {
    column.left = left
    left += column.width + gap
  }
  return {
    corners: places.map(({ column, y }) => ({ x: column.left, y })),
    width: Math.max(left - gap, leastWidth),
    height: largest(filled.map(({ bottom }) => bottom)) - gap,
  }
}
