// One set of tiles on two grids: a wide one, and a narrow one for phones and small panels.
import {
  boxesCollide,
  clampBox,
  type GridBox,
  type GridPlacement,
  gridRows,
  inReadingOrder,
  resolveGrid,
} from './boxes'
import { packLines } from './lines'

export const GRID_CANVAS_COLUMNS = { lg: 12, sm: 4 } as const
export const GRID_CANVAS_GAP_PX = 12
export const GRID_CANVAS_ROW_PX = 24
/** A canvas that is less wide uses the narrow grid. */
export const GRID_CANVAS_PHONE_MAX_PX = 640

export type GridBreakpoint = keyof typeof GRID_CANVAS_COLUMNS

/** Each tile has a cell of its own, or they flow in lines like words. */
export type GridFit = 'cells' | 'content'

export interface GridCanvasItem extends Pick<GridBox, 'id' | 'minW' | 'minH' | 'maxW' | 'maxH'> {
  readonly lg: GridPlacement
  /** Worked out from the wide placement when there is none. */
  readonly sm?: GridPlacement
}

/** A box that would take more than half of the row takes all of it. */
const roomyWidth = (w: number, cols: number) => (w * 2 > cols ? cols : w)

const scaledWidth = (w: number, fromCols: number, toCols: number) => Math.ceil((w * toCols) / Math.max(1, fromCols))

/** The first free spot at or below a row. Only there, or where a placed box ends, can one begin. */
function freeSpot<Box extends GridBox>(box: Box, placed: readonly Box[], fromRow: number, cols: number): Box {
  const rows = [fromRow, ...placed.map(({ y, h }) => y + h).filter((row) => row > fromRow)].sort((a, b) => a - b)
  for (const y of rows) {
    for (let x = 0; x + box.w <= cols; x++) {
      const spot = { ...box, x, y }
      if (!placed.some((other) => boxesCollide(other, spot))) return spot
    }
  }
  return { ...box, x: 0, y: rows.at(-1) ?? fromRow }
}

/** Makes a narrow layout of a wide one. */
export function reflowGrid<Box extends GridBox>(boxes: readonly Box[], fromCols: number, toCols: number): Box[] {
  const placed: Box[] = []
  let row = 0
  for (const box of inReadingOrder(boxes)) {
    const scaled = clampBox({ ...box, x: 0, y: 0, w: scaledWidth(box.w, fromCols, toCols) }, toCols)
    const spot = freeSpot(clampBox({ ...scaled, w: roomyWidth(scaled.w, toCols) }, toCols), placed, row, toCols)
    placed.push(spot)
    // A later box never stands above an earlier one.
    row = spot.y
  }
  return boxes.map((box) => placed.find(({ id }) => id === box.id) ?? box)
}

interface PhoneGridEntry {
  readonly box: GridBox
  readonly sm?: GridPlacement
}

/** The narrow layout of all boxes. Those without a placement of their own follow below the others. */
export function phoneGrid(entries: readonly PhoneGridEntry[], fromCols: number, toCols: number): GridBox[] {
  const derived = entries.filter(({ sm }) => !sm).map(({ box }) => box)
  const own = resolveGrid(
    entries.flatMap(({ box, sm }) => (sm ? [{ ...box, ...sm }] : [])),
    toCols,
  )
  const reflowed = reflowGrid(derived, fromCols, toCols)
  if (own.length === 0) return resolveGrid(reflowed, toCols)
  const rows = gridRows(own)
  const placed = new Map([...own, ...reflowed.map((box) => ({ ...box, y: box.y + rows }))].map((box) => [box.id, box]))
  return entries.map(({ box }) => placed.get(box.id) ?? box)
}

/** Both layouts of the tiles. */
export function resolveGridCanvas(
  items: readonly GridCanvasItem[],
  fit: GridFit = 'cells',
): Record<GridBreakpoint, GridBox[]> {
  const { lg: wide, sm: narrow } = GRID_CANVAS_COLUMNS
  const boxes = items.map(({ lg, sm: _sm, ...box }): GridBox => ({ ...box, ...lg }))
  if (fit === 'content') {
    const lg = packLines(boxes, wide)
    const narrowed = lg.map((box, index): GridBox => {
      const sm = items[index]?.sm
      return sm ? { ...box, ...sm } : { ...box, w: roomyWidth(scaledWidth(box.w, wide, narrow), narrow) }
    })
    return { lg, sm: packLines(narrowed, narrow) }
  }
  const lg = resolveGrid(boxes, wide)
  return {
    lg,
    sm: phoneGrid(
      lg.map((box, index) => ({ box, sm: items[index]?.sm })),
      wide,
      narrow,
    ),
  }
}
