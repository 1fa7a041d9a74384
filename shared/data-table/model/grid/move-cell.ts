import type { CellAddress } from '@quendal/data-table/rules/cells/cell-patch'
import type { CellPlace, CellPlaces } from './cell-places'

export type CellMove =
  'up' | 'down' | 'left' | 'right' | 'rowStart' | 'rowEnd' | 'gridStart' | 'gridEnd' | 'nextCell' | 'prevCell'

/** The cell to which a move leads; the first one from a cell that isn't there, and nothing in an empty grid. */
export function moveCell(
  current: CellAddress | undefined,
  move: CellMove,
  places: CellPlaces,
): CellAddress | undefined {
  const [lastRow, lastColumn] = [places.rowIds.length - 1, places.columnIds.length - 1]
  const place = places.placeOf(current)
  if (!place) return places.addressAt(0, 0)
  const { row, column } = place

  const next = (): CellPlace => {
    switch (move) {
      case 'up':
        return { row: Math.max(0, row - 1), column }
      case 'down':
        return { row: Math.min(lastRow, row + 1), column }
      case 'left':
        return { row, column: Math.max(0, column - 1) }
      case 'right':
        return { row, column: Math.min(lastColumn, column + 1) }
      case 'rowStart':
        return { row, column: 0 }
      case 'rowEnd':
        return { row, column: lastColumn }
      case 'gridStart':
        return { row: 0, column: 0 }
      case 'gridEnd':
        return { row: lastRow, column: lastColumn }
      case 'nextCell':
        if (column < lastColumn) return { row, column: column + 1 }
        return row < lastRow ? { row: row + 1, column: 0 } : place
      case 'prevCell':
        if (column > 0) return { row, column: column - 1 }
        return row > 0 ? { row: row - 1, column: lastColumn } : place
    }
  }
  const to = next()
  return places.addressAt(to.row, to.column)
}

/** From a cell whose row is gone: up to the one that stood above it, or else to the one that has come in its place. */
export function besideGone(
  { rowId, fieldName }: CellAddress,
  move: CellMove,
  before: CellPlaces,
  now: CellPlaces,
): CellAddress | undefined {
  const column = before.rowIds.map((id) => ({ rowId: id, fieldName }))
  const at = before.rowIds.indexOf(rowId)
  const isThere = (cell: CellAddress) => now.placeOf(cell) !== undefined
  return move === 'up' ? column.slice(0, at).findLast(isThere) : column.slice(at + 1).find(isThere)
}
