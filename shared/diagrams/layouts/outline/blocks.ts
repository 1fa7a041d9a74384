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

/** On shelves no wider than the limit. A low block goes under the one before it, where the shelf is high enough. */
export function shelfPack(blocks: readonly Size[], limit: number, { gap, top }: PackingPlace): Packed {
  const corners: Point[] = []
  const shelf = { top, height: 0, width: 0 }
  const stack = { left: 0, width: 0, height: 0 }
  let widest = 0
  for (const { width, height } of blocks) {
    const isFirst = corners.length === 0
    const widened = shelf.width + Math.max(0, width - stack.width)
    if (!isFirst && stack.height + gap + height <= shelf.height + ROUNDING && widened <= limit) {
      corners.push({ x: stack.left, y: shelf.top + stack.height + gap })
      shelf.width = widened
      stack.width = Math.max(stack.width, width)
      stack.height += gap + height
    } else {
      if (!isFirst && shelf.width + gap + width <= limit) {
        Object.assign(stack, { left: shelf.width + gap, width, height })
        shelf.width += gap + width
        shelf.height = Math.max(shelf.height, height)
      } else {
        if (!isFirst) shelf.top += shelf.height + gap
        Object.assign(shelf, { width, height })
        Object.assign(stack, { left: 0, width, height })
      }
      corners.push({ x: stack.left, y: shelf.top })
    }
    widest = Math.max(widest, shelf.width)
  }
  return { corners, width: widest, height: shelf.top + shelf.height }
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
