/*
 * Holds a table as columns and rows with ids, and makes each edit by returning a new table,
 * leaving the one passed in unchanged. Most edits take a place in the list, but `setCell` takes a
 * row id. A place that doesn't exist sends an insertion to the end, while deleting, clearing or
 * duplicating there returns the same table object, which callers can compare to see that nothing
 * happened. Rows may be shorter or longer than the list of columns, so edits across columns go
 * through `withCells` and handle each row by its own length.
 */
import type { TableCells } from '@quendal/rich-content/artifacts/editors'

interface EditedColumn {
  readonly id: number
  readonly header: string
}

export interface EditedRow {
  readonly id: number
  /**
   * Matched to the columns by place, not by id. There may be fewer cells than columns, or more.
   */
  readonly cells: readonly string[]
}

/** A table while it is edited. Rows and columns have ids, since others come and go beside them. */
export interface EditedTable {
  readonly columns: readonly EditedColumn[]
  readonly rows: readonly EditedRow[]
  /**
   * The id for the next new row or column. It only goes up, so the id of something deleted isn't
   * given out again and an undo can't mistake a newcomer for it.
   */
  readonly nextId: number
}

/**
 * Ids start as places, counted separately for columns and rows, so a row and a column can share
 * one. Two headers and three rows give `nextId` 3, which is above both.
 */
export const editedTableOf = ({ headers, rows }: TableCells): EditedTable => ({
  columns: headers.map((header, id) => ({ id, header })),
  rows: rows.map((cells, id) => ({ id, cells })),
  nextId: Math.max(headers.length, rows.length),
})

export const cellsOf = ({ columns, rows }: EditedTable): TableCells => ({
  headers: columns.map(({ header }) => header),
  rows: rows.map(({ cells }) => cells),
})

/** The list with the item at that place, or at its end when there is no such place. */
const inserted = <Item>(items: readonly Item[], place: number, item: Item): Item[] =>
  place >= 0 && place <= items.length ? items.toSpliced(place, 0, item) : [...items, item]

const blankCells = ({ columns }: EditedTable) => columns.map(() => '')

/**
 * Without `cells` the new row gets one blank for each column.
 */
function insertRow(table: EditedTable, place: number, cells: readonly string[] = blankCells(table)): EditedTable {
  const { rows, nextId } = table
  return { ...table, rows: inserted(rows, place, { id: nextId, cells }), nextId: nextId + 1 }
}

export const appendRow = (table: EditedTable): EditedTable => insertRow(table, table.rows.length)
const isRow = ({ rows }: EditedTable, place: number) => rows[place] !== undefined

export const insertRowAbove = (table: EditedTable, place: number): EditedTable =>
  insertRow(table, isRow(table, place) ? place : table.rows.length)
/**
 * The place is checked before 1 is added. Below place 0 of two rows means place 1, and below place
 * 7 means the end.
 */
export const insertRowBelow = (table: EditedTable, place: number): EditedTable =>
  insertRow(table, isRow(table, place) ? place + 1 : table.rows.length)

export function duplicateRow(table: EditedTable, place: number): EditedTable {
  const row = table.rows[place]
  // The copy shares its cells array with the source row. That works because edits build new arrays
  // instead of writing into old ones.
  return row ? insertRow(table, place + 1, row.cells) : table
}

const withCells = (
  table: EditedTable,
  change: (cells: readonly string[], place: number) => readonly string[],
): EditedTable => ({
  ...table,
  rows: table.rows.map((row, place) => {
    const cells = change(row.cells, place)
    // An untouched row stays the same object with the same cells array. `restoreTaken` compares
    // these arrays to tell which rows an operation changed.
    return cells === row.cells ? row : { ...row, cells }
  }),
})

/**
 * The blanks follow the columns, so a row "1,2,3" under two headers becomes two blank cells and
 * loses the third.
 */
export const clearRow = (table: EditedTable, place: number): EditedTable =>
  isRow(table, place) ? withCells(table, (cells, row) => (row === place ? blankCells(table) : cells)) : table

export const deleteRow = (table: EditedTable, place: number): EditedTable =>
  isRow(table, place) ? { ...table, rows: table.rows.toSpliced(place, 1) } : table

export const clearAllContents = (table: EditedTable): EditedTable =>
  withCells(table, (cells) => cells.map((cell, column) => (column === 0 ? cell : '')))

/** The name itself, or with the lowest number that makes it unique. */
export function uniqueColumnName(name: string, headers: readonly string[]): string {
  // The comparison is exact, so names that differ in case count as different.
  if (!headers.includes(name)) return name
  // The plain name counts as the first, so numbering starts at 2. If "New Column" and "New Column
  // 2" exist, the result is "New Column 3".
  let count = 2
  while (headers.includes(`${name} ${count}`)) count++
  return `${name} ${count}`
}

function insertColumn(
  table: EditedTable,
  place: number,
  name = 'New Column',
  cellOf: (cells: readonly string[]) => string = () => '',
): EditedTable {
  const { columns, nextId } = table
  const header = uniqueColumnName(
    name,
    columns.map((column) => column.header),
  )
  // A row that ends before `place` gets the cell at its own end: for place 2, the row "1" becomes
  // "1,". Extra cells beyond the columns move one to the right when a column is appended.
  const changed = withCells(table, (cells) => inserted(cells, place, cellOf(cells)))
  return { ...changed, columns: inserted(columns, place, { id: nextId, header }), nextId: nextId + 1 }
}

const isColumn = ({ columns }: EditedTable, place: number) => columns[place] !== undefined

export const appendColumn = (table: EditedTable): EditedTable => insertColumn(table, table.columns.length)
export const insertColumnBefore = (table: EditedTable, place: number): EditedTable =>
  insertColumn(table, isColumn(table, place) ? place : table.columns.length)
export const insertColumnAfter = (table: EditedTable, place: number): EditedTable =>
  insertColumn(table, isColumn(table, place) ? place + 1 : table.columns.length)

export function duplicateColumn(table: EditedTable, place: number): EditedTable {
  const column = table.columns[place]
  if (!column) return table
  // A row with text to copy reaches at least to `place`, so its copy lands right beside it. A
  // shorter row gets a blank at its end instead.
  return insertColumn(table, place + 1, `${column.header} (copy)`, (cells) => cells[place] ?? '')
}

/**
 * Empty and absent cells are skipped, which keeps those rows identical and avoids the RangeError
 * that `with` throws beyond the end of an array.
 */
export const clearColumn = (table: EditedTable, place: number): EditedTable =>
  isColumn(table, place) ? withCells(table, (cells) => (cells[place] ? cells.with(place, '') : cells)) : table

/**
 * Rows that end before the column keep their cells as they are: deleting place 1 turns "1,2" into
 * "1" and leaves "3" alone.
 */
export const deleteColumn = (table: EditedTable, place: number): EditedTable =>
  isColumn(table, place)
    ? {
        ...withCells(table, (cells) => (place < cells.length ? cells.toSpliced(place, 1) : cells)),
        columns: table.columns.toSpliced(place, 1),
      }
    : table

export const setHeader = (table: EditedTable, place: number, header: string): EditedTable => ({
  ...table,
  columns: table.columns.map((column, index) => (index === place ? { ...column, header } : column)),
})

/** A row that is too short is lengthened. */
export const setCell = (table: EditedTable, rowId: number, column: number, text: string): EditedTable => ({
  ...table,
  rows: table.rows.map((row) => {
    if (row.id !== rowId) return row
    // `with` can't write past the end, so the blanks come first. For column 2 in a row of one
    // cell, 3 - 1 gives two blanks, and the text then replaces the second.
    const missing = Array(Math.max(0, column + 1 - row.cells.length)).fill('')
    return { ...row, cells: [...row.cells, ...missing].with(column, text) }
  }),
})
