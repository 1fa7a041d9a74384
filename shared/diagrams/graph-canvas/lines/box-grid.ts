import type { Box } from '@quendal/diagrams/layouts/graph'

const CELL = 256
/** A box that covers more cells than this is compared with all others. */
const MOST_CELLS = 400

const areaInCommon = (one: Box, other: Box): number => {
  const width = Math.min(one.x + one.width, other.x + other.width) - Math.max(one.x, other.x)
  const height = Math.min(one.y + one.height, other.y + other.height) - Math.max(one.y, other.y)
  return width > 0 && height > 0 ? width * height : 0
}

/** Boxes by the part of the plane they lie in. Who looks for room near one place meets only the boxes around it. */
export class BoxGrid<Placed extends Box = Box> {
  readonly #cells = new Map<string, Placed[]>()
  readonly #wide: Placed[] = []
  readonly #all: Placed[] = []

  constructor(boxes: readonly Placed[]) {
    for (const box of boxes) this.add(box)
  }

  add(box: Placed): void {
    this.#all.push(box)
    const keys = cellsOf(box)
    if (!keys) this.#wide.push(box)
    for (const key of keys ?? []) {
      const cell = this.#cells.get(key)
      if (cell) cell.push(box)
      else this.#cells.set(key, [box])
    }
  }

  /** How much of the box lies on others. */
  overlapOf(box: Box): number {
    let area = 0
    for (const other of this.#near(cellsOf(box) ?? [])) area += areaInCommon(box, other)
    return area
  }

  /** The boxes that reach into the area. */
  within(area: Box): readonly Placed[] {
    const keys = cellsOf(area)
    return [...(keys ? this.#near(keys) : this.#all)].filter((box) => areaInCommon(area, box) > 0)
  }

  #near(keys: readonly string[]): ReadonlySet<Placed> {
    const near = new Set(this.#wide)
    for (const key of keys) for (const box of this.#cells.get(key) ?? []) near.add(box)
    return near
  }
}

function cellsOf({ x, y, width, height }: Box): readonly string[] | undefined {
  const [left, right] = [Math.floor(x / CELL), Math.floor((x + width) / CELL)]
  const [top, bottom] = [Math.floor(y / CELL), Math.floor((y + height) / CELL)]
  if (!((right - left + 1) * (bottom - top + 1) <= MOST_CELLS)) return undefined
  const keys: string[] = []
  for (let column = left; column <= right; column += 1) {
    for (let row = top; row <= bottom; row += 1) keys.push(`${column} ${row}`)
  }
  return keys
}
