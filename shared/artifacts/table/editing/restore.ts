/*
 * Undoes one operation in a table that may have changed since, by comparing the tables before and
 * after it with the one there now. Deleted columns come back first, then deleted rows, which are
 * laid out under the columns that result, and last the cells that were emptied. Rows and columns
 * are matched by id throughout, because their places may have shifted. `putBack` finds the place
 * for each returning item, and the merge of other people's changes uses it too.
 */
import type { EditedRow, EditedTable } from './edited-table'

interface Identified {
  readonly id: number
}

const has = (items: readonly Identified[], id: number) => items.some((item) => item.id === id)

/** Puts the item behind the nearest one that stood before it and is still there. */
export function putBack<Item extends Identified>(items: readonly Item[], former: readonly Identified[], item: Item) {
  // The item has to be in `former`, as what stood before it there decides its new place.
  const before = former.slice(
    0,
    former.findIndex(({ id }) => id === item.id),
  )
  const neighbour = before.findLast(({ id }) => has(items, id))
  // With no earlier neighbour left, the item goes first. If rows 0 and 1 of three were deleted,
  // row 1 returns above row 2.
  const place = neighbour ? items.findIndex(({ id }) => id === neighbour.id) + 1 : 0
  return { place, items: items.toSpliced(place, 0, item) }
}

/**
 * Undoes one operation, which made `after` of `before`, in the table as it is now. What it took comes back; what has been
 * written or moved since stays.
 */
export function restoreTaken(before: EditedTable, after: EditedTable, now: EditedTable): EditedTable {
  const formerRows = new Map(before.rows.map((row) => [row.id, row]))
  const withColumns = before.columns
    .filter(({ id }) => !has(after.columns, id) && !has(now.columns, id))
    .reduce((table, column) => {
      const { place, items } = putBack(table.columns, before.columns, column)
      // The old cell is read at the column's former place but inserted at `place`, and the two
      // differ once other columns have come or gone.
      const formerPlace = before.columns.indexOf(column)
      const rows = table.rows.map((row) => {
        const cell = formerRows.get(row.id)?.cells[formerPlace]
        // A row that has no old cell and ends before this column stays short.
        if (cell === undefined && row.cells.length <= place) return row
        // Blanks fill the gap up to `place`: with one cell and place 2, one blank is added before
        // the old cell goes in.
        const filled = [...row.cells, ...Array(Math.max(0, place - row.cells.length)).fill('')]
        return { ...row, cells: filled.toSpliced(place, 0, cell ?? '') }
      })
      return { columns: items, rows, nextId: table.nextId }
    }, now)

  // Only what the operation itself removed comes back. A row deleted later is still in `after`, so
  // it stays deleted.
  const missing = before.rows.filter(({ id }) => !has(after.rows, id) && !has(now.rows, id))
  const rows = missing.reduce<readonly EditedRow[]>(
    (items, row) => putBack(items, before.rows, { ...row, cells: cellsIn(withColumns, before, row) }).items,
    withColumns.rows,
  )
  return { ...withColumns, rows: rows.map((row) => withFormerCells(row, before, after, withColumns)) }
}

const haveSameColumns = (one: EditedTable, other: EditedTable) =>
  one.columns.length === other.columns.length && one.columns.every(({ id }, place) => id === other.columns[place]?.id)

/** The row's cells under the columns that there are now. */
function cellsIn(table: EditedTable, before: EditedTable, { cells }: EditedRow): readonly string[] {
  if (haveSameColumns(table, before)) return cells
  const places = new Map(before.columns.map(({ id }, place) => [id, place]))
  // Columns that are new since then get a blank, and cells beyond the former columns follow at the
  // end.
  return [...table.columns.map(({ id }) => cells[places.get(id) ?? -1] ?? ''), ...cells.slice(before.columns.length)]
}

/** Fills in what the operation has emptied, where nobody has written since. */
function withFormerCells(row: EditedRow, before: EditedTable, after: EditedTable, now: EditedTable): EditedRow {
  const former = before.rows.find(({ id }) => id === row.id)
  const emptied = after.rows.find(({ id }) => id === row.id)
  // The same array before and after means that the operation didn't touch this row's cells.
  if (!former || !emptied || former.cells === emptied.cells) return row
  // Nobody has written in the row since and the columns match, so its old cells return whole, at
  // their old length.
  if (row.cells === emptied.cells && haveSameColumns(before, now)) return { ...row, cells: former.cells }
  const placeIn = (table: EditedTable, id: number) => table.columns.findIndex((column) => column.id === id)
  const cells = row.cells.map((cell, place) => {
    const id = now.columns[place]?.id
    if (id === undefined) return cell
    const was = former.cells[placeIn(before, id)]
    // A column that the operation deleted isn't found in `after`, so this is undefined and the
    // cell restored with the column stays.
    const left = emptied.cells[placeIn(after, id)]
    // Old text returns only where the cell still holds what the operation left. After "5,6" was
    // cleared and "typed" written in the first cell, the row becomes "typed,6".
    return was !== undefined && left !== undefined && cell === left ? was : cell
  })
  return { ...row, cells }
}
