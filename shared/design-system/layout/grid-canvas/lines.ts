// Tiles that flow in lines, like words. Each is one line high.
import { clampBox, type GridBox, inReadingOrder } from './boxes'

const byLine = <Box extends GridBox>(boxes: readonly Box[]): Box[] => boxes.map((box, line) => ({ ...box, y: line }))

/** Flows the boxes into lines, in their reading order. */
export function packLines<Box extends GridBox>(boxes: readonly Box[], cols: number): Box[] {
  const placed = new Map<string, Box>()
  let line = 0
  let column = 0
  for (const box of inReadingOrder(boxes)) {
    const { w } = clampBox(box, cols)
    if (column > 0 && column + w > cols) {
      line += 1
      column = 0
    }
    placed.set(box.id, { ...box, x: column, y: line, w, h: 1 })
    column += w
  }
  return boxes.map((box) => placed.get(box.id) ?? box)
}

const inOriginalOrder = <Box extends GridBox>(boxes: readonly Box[], ordered: readonly Box[], cols: number): Box[] => {
  const packed = new Map(packLines(byLine(ordered), cols).map((box) => [box.id, box]))
  return boxes.map((box) => packed.get(box.id) ?? box)
}

/** Swaps a box with the one so many places away. */
export function stepLines<Box extends GridBox>(boxes: readonly Box[], id: string, delta: number, cols: number): Box[] {
  const packed = packLines(boxes, cols)
  const ordered = inReadingOrder(packed)
  const place = ordered.findIndex((box) => box.id === id)
  const [box, other] = [ordered[place], ordered[place + delta]]
  if (!box || !other) return packed
  ordered[place] = other
  ordered[place + delta] = box
  return inOriginalOrder(boxes, ordered, cols)
}

/** Puts a box where the pointer is: on a line, at a column and its fraction. */
export function insertLines<Box extends GridBox>(
  boxes: readonly Box[],
  id: string,
  line: number,
  column: number,
  cols: number,
): Box[] {
  const place = (box: Box) => (box.id === id ? line * (cols + 1) + column : box.y * (cols + 1) + box.x + box.w / 2)
  const ordered = packLines(boxes, cols).toSorted((a, b) => place(a) - place(b))
  return inOriginalOrder(boxes, ordered, cols)
}

export interface DrawnLines {
  readonly tops: readonly number[]
  readonly bottom: number
}

export function drawnLines(
  tiles: readonly { readonly line: number; readonly top: number; readonly bottom: number }[],
): DrawnLines {
  const last = tiles.reduce((most, { line }) => Math.max(most, line), -1)
  const tops: number[] = []
  for (let line = 0; line <= last; line++) {
    const own = tiles.filter((tile) => tile.line === line).map(({ top }) => top)
    tops.push(own.length > 0 ? Math.min(...own) : (tops.at(-1) ?? 0))
  }
  return { tops, bottom: tiles.reduce((lowest, { bottom }) => Math.max(lowest, bottom), 0) }
}

/** The line at a height. Below all of them a new one begins. */
export function lineAt({ tops, bottom }: DrawnLines, height: number): number {
  if (height > bottom) return tops.length
  return Math.max(
    0,
    tops.findLastIndex((top) => top <= height),
  )
}
