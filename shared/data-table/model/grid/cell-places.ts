import type { CellAddress, CellRect } from '@quendal/data-table/rules/cells/cell-patch'

/** The focus is the corner that extending moves, and the anchor the one across. */
export interface CellRange {
  readonly anchor: CellAddress
  readonly focus: CellAddress
  /** Where an edit starts. The anchor when absent. */
  readonly active?: CellAddress | undefined
}

export interface CellPlace {
  readonly row: number
  readonly column: number
}

/** The cells of a grid: what stands where, and where something stands. */
export interface CellPlaces {
  /** In the order in which they are shown. */
  readonly rowIds: readonly string[]
  readonly columnIds: readonly string[]
  placeOf(address: CellAddress | undefined): CellPlace | undefined
  addressAt(row: number, column: number): CellAddress | undefined
}

const indexOf = (ids: readonly string[]) => {
  const places = new Map<string, number>()
  for (const [place, id] of ids.entries()) if (!places.has(id)) places.set(id, place)
  return places
}

export function cellPlaces(rowIds: readonly string[], columns: readonly string[]): CellPlaces {
  const columnIds = columns.filter((id) => id !== '')
  // Most tables are drawn often, and their cells are rarely walked through.
  let known: { rows: ReadonlyMap<string, number>; columns: ReadonlyMap<string, number> } | undefined
  return {
    rowIds,
    columnIds,
    placeOf(address) {
      if (!address) return undefined
      known ??= { rows: indexOf(rowIds), columns: indexOf(columnIds) }
      const [row, column] = [known.rows.get(address.rowId), known.columns.get(address.fieldName)]
      return row === undefined || column === undefined ? undefined : { row, column }
    },
    addressAt(row, column) {
      const [rowId, fieldName] = [rowIds[row], columnIds[column]]
      return rowId === undefined || fieldName === undefined ? undefined : { rowId, fieldName }
    },
  }
}

export const isSameCell = (one: CellAddress | undefined, other: CellAddress | undefined): boolean =>
  one?.rowId === other?.rowId && one?.fieldName === other?.fieldName

/** The rectangle between two cells; nothing while one of them isn't shown. */
export function boundsOf(range: CellRange | undefined, places: CellPlaces): CellRect | undefined {
  const [from, to] = [places.placeOf(range?.anchor), places.placeOf(range?.focus)]
  if (!from || !to) return undefined
  return {
    top: Math.min(from.row, to.row),
    left: Math.min(from.column, to.column),
    bottom: Math.max(from.row, to.row),
    right: Math.max(from.column, to.column),
  }
}

/** From the first to the last of the wanted ids; nothing where others stand between them. */
function spanOf(wanted: readonly string[], ids: readonly string[]) {
  const isWanted = new Set(wanted)
  const first = ids.findIndex((id) => isWanted.has(id))
  const last = ids.findLastIndex((id) => isWanted.has(id))
  return first === -1 || ids.slice(first, last + 1).some((id) => !isWanted.has(id)) ? undefined : { first, last }
}

/** Where the rectangle's cells stand now, without those that are gone; nothing where others stand between them. */
export function movedRect(rect: CellRect, before: CellPlaces, now: CellPlaces): CellRect | undefined {
  const rows = spanOf(before.rowIds.slice(rect.top, rect.bottom + 1), now.rowIds)
  const columns = spanOf(before.columnIds.slice(rect.left, rect.right + 1), now.columnIds)
  return rows && columns && { top: rows.first, left: columns.first, bottom: rows.last, right: columns.last }
}

export const cellCount = ({ top, left, bottom, right }: CellRect): number => (bottom - top + 1) * (right - left + 1)

export const holdsCell = ({ top, left, bottom, right }: CellRect, { row, column }: CellPlace): boolean =>
  row >= top && row <= bottom && column >= left && column <= right

/** The address of every cell of the rectangle, row by row. */
export function* cellsIn({ top, left, bottom, right }: CellRect, places: CellPlaces): Generator<CellAddress> {
  for (let row = top; row <= bottom; row++) {
    for (let column = left; column <= right; column++) {
      const address = places.addressAt(row, column)
      if (address) yield address
    }
  }
}

/**
 * The selection, drawn out to the hovered cell in one direction: the one in which the pointer has gone further. A fill
 * goes down or sideways, and never both.
 */
export function fillPreview(source: CellRect, { row, column }: CellPlace): CellRect | undefined {
  const down = Math.max(row - source.bottom, source.top - row, 0)
  const aside = Math.max(column - source.right, source.left - column, 0)
  if (down === 0 && aside === 0) return undefined
  return down >= aside
    ? { ...source, top: Math.min(source.top, row), bottom: Math.max(source.bottom, row) }
    : { ...source, left: Math.min(source.left, column), right: Math.max(source.right, column) }
}
