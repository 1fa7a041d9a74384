import type { Point, Size } from '../graph'
import { fitZoom, largest, spreadEvenly, staggerStep } from '../measures'

/** Between packed boxes. */
export const PACKING_GAP = 32

/** So many lengths of a line are tried. With thousands of boxes, trying all would hold the page up for seconds. */
const MOST_LIMITS = 400

export interface Packing extends Size {
  readonly slots: readonly Point[]
  /** Of the tallest box that stands at the top. */
  readonly firstHeight: number
  readonly score: number
}

interface Line {
  readonly extents: { readonly along: number; readonly across: number }
  readonly starts: readonly number[]
}

/** Boxes one after another, with a new line wherever the next one would pass the limit. */
function breakLines(boxes: readonly Size[], inRows: boolean, limit: number): readonly Line[] {
  const lines: { extents: { along: number; across: number }; starts: number[] }[] = []
  for (const { width, height } of boxes) {
    const [along, across] = inRows ? [width, height] : [height, width]
    const line = lines.at(-1)
    if (!line || line.extents.along + PACKING_GAP + along > limit) {
      lines.push({ extents: { along, across }, starts: [0] })
      continue
    }
    line.starts.push(line.extents.along + PACKING_GAP)
    line.extents.along += PACKING_GAP + along
    line.extents.across = Math.max(line.extents.across, across)
  }
  return lines
}

function packed(boxes: readonly Size[], lines: readonly Line[], inRows: boolean, isCascade: boolean) {
  const longest = largest(lines.map(({ extents }) => extents.along))
  const step = isCascade ? staggerStep(longest, lines.length) : 0
  const slots: Point[] = []
  let across = 0
  for (const [index, { extents, starts }] of lines.entries()) {
    for (const start of starts) {
      const along = start + index * step
      slots.push(inRows ? { x: along, y: across } : { x: across, y: along })
    }
    across += extents.across + PACKING_GAP
  }
  const length = largest(lines.map(({ extents }, index) => extents.along + index * step))
  const breadth = across - PACKING_GAP
  const atTop = boxes.filter((_, index) => slots[index]?.y === 0)
  return {
    slots,
    width: inRows ? length : breadth,
    height: inRows ? breadth : length,
    firstHeight: largest(atTop.map(({ height }) => height)),
  }
}

interface PackingOptions {
  readonly judge: Size
  /** What the packed boxes take together with their head. */
  readonly withHead: (size: Size) => Size
  /** Each row steps to the right of the one above it. Then there are no columns. */
  readonly isCascade: boolean
}

/** The boxes in those rows or columns that can be shown largest. */
export function packInLines(
  boxes: readonly Size[],
  { judge, withHead, isCascade }: PackingOptions,
): Packing | undefined {
  let best: Packing | undefined
  for (const inRows of isCascade ? [true] : [true, false]) {
    for (const limit of limitsOf(boxes.map(({ width, height }) => (inRows ? width : height)))) {
      const packing = packed(boxes, breakLines(boxes, inRows, limit), inRows, isCascade)
      const whole = withHead(packing)
      const score = fitZoom(whole.width, whole.height, judge)
      if (!best || score > best.score) best = { ...packing, score }
    }
  }
  return best
}

function limitsOf(extents: readonly number[]): readonly number[] {
  const widest = largest(extents)
  let total = -PACKING_GAP
  const totals = extents.map((extent) => {
    total += PACKING_GAP + extent
    return total
  })
  return spreadEvenly([widest, ...totals.filter((sum) => sum >= widest)], MOST_LIMITS)
}
