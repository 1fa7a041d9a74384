/*
 * Checks the table operations, their undoing and the merge with other people's changes, with whole
 * tables written as one line of text. `tableOf` reads such a line and `textOf` writes it back, so
 * each case compares plain strings. The ids stay hidden in these strings, yet the undo and merge
 * cases depend on them.
 */
import { expect, test } from 'vitest'
import * as edit from './edited-table'
import { cellsOf, type EditedTable, editedTableOf } from './edited-table'
import { withOthersChanges } from './merge'
import { restoreTaken } from './restore'

/** A table in one line: "a,b;1,2". */
const tableOf = (text: string): EditedTable => {
  // Splitting an empty line still gives one empty text, so "a;;1" has a middle row with one blank
  // cell, not a row without cells.
  const [headers = [], ...rows] = text.split(';').map((line) => line.split(','))
  return editedTableOf({ headers, rows })
}
const textOf = (table: EditedTable) => {
  const { headers, rows } = cellsOf(table)
  return [headers, ...rows].map((cells) => cells.join(',')).join(';')
}

// Each case holds a name, the operation, the table before and the table expected. Place 7 lies
// outside these tables: inserting then falls back to the end, while clearing changes nothing.
test.for<[string, (table: EditedTable) => EditedTable, string, string]>([
  ['an empty row has a cell for each column', edit.appendRow, 'a,b,c;1', 'a,b,c;1;,,'],
  ['a row above', (table) => edit.insertRowAbove(table, 0), 'a;1', 'a;;1'],
  ['a row below nothing', (table) => edit.insertRowBelow(table, 7), 'a;1', 'a;1;'],
  ['a row again', (table) => edit.duplicateRow(table, 0), 'a;1;2', 'a;1;1;2'],
  ['no row to clear', (table) => edit.clearRow(table, 7), 'a;1', 'a;1'],
  ['a cleared row', (table) => edit.clearRow(table, 0), 'a,b;1,2,3', 'a,b;,'],
  ['contents without the first column', edit.clearAllContents, 'a,b,c;1,2;3,4,5', 'a,b,c;1,;3,,'],
  [
    'new columns have names of their own',
    (table) => edit.appendColumn(edit.appendColumn(table)),
    'a,New Column;1,2',
    'a,New Column,New Column 2,New Column 3;1,2,,',
  ],
  [
    'a column again',
    (table) => edit.duplicateColumn(edit.duplicateColumn(table, 0), 0),
    'Price,b;1,2',
    'Price,Price (copy) 2,Price (copy),b;1,1,1,2',
  ],
  ['a column in a short row', (table) => edit.insertColumnBefore(table, 2), 'a,b,c;1', 'a,b,New Column,c;1,'],
  ['a deleted column', (table) => edit.deleteColumn(table, 1), 'a,b;1,2;3', 'a;1;3'],
  ['a cell beyond the row’s end', (table) => edit.setCell(table, 0, 2, 'x'), 'a,b,c;1', 'a,b,c;1,,x'],
])('%s', ([, operate, before, after]) => {
  const table = tableOf(before)
  expect(textOf(operate(table))).toBe(after)
  // The input has to stay as it was, since undoing later reads the table from before the
  // operation.
  expect(textOf(table)).toBe(before)
})

type Change = (table: EditedTable) => EditedTable
/**
 * The 2 is a row id, not a place. Ids start out as places, so this is the row "5,6", even after
 * the row above it was deleted.
 */
const typed: Change = (table) => edit.setCell(table, 2, 0, 'typed')

// Each case names the operation to undo, what happened after it, and the table expected once it is
// undone.
test.for<[string, Change, Change, string]>([
  [
    'a deleted row is back, and what was typed since stays',
    (table) => edit.deleteRow(table, 1),
    typed,
    'a,b;1,2;3,4;typed,6',
  ],
  [
    'a row whose neighbours went too',
    (table) => edit.deleteRow(table, 1),
    (table) => edit.deleteRow(table, 0),
    'a,b;3,4;5,6',
  ],
  [
    'a row, under columns that came since',
    (table) => edit.deleteRow(table, 1),
    (table) => edit.insertColumnBefore(table, 1),
    'a,New Column,b;1,,2;3,,4;5,,6',
  ],
  [
    'a deleted column, with rows that came since',
    (table) => edit.deleteColumn(table, 0),
    edit.appendRow,
    'a,b;1,2;3,4;5,6;,',
  ],
  [
    'a cleared column, but for what was typed since',
    (table) => edit.clearColumn(table, 0),
    typed,
    'a,b;1,2;3,4;typed,6',
  ],
  ['all contents, beside a deleted row', edit.clearAllContents, (table) => edit.deleteRow(table, 0), 'a,b;3,4;5,6'],
  ['a cleared row, where a cell was filled since', (table) => edit.clearRow(table, 2), typed, 'a,b;1,2;3,4;typed,6'],
])('undone: %s', ([, operate, since, restored]) => {
  const before = tableOf('a,b;1,2;3,4;5,6')
  const after = operate(before)
  // The later change is made on `after`, so the undo has to work on a table that has moved on.
  expect(textOf(restoreTaken(before, after, since(after)))).toBe(restored)
  // With nothing done since, undoing must give back the exact starting text.
  expect(textOf(restoreTaken(before, after, after))).toBe(textOf(before))
})

// Each case gives the change made here, the whole table as others left it, and the merged result.
// Where both changed one cell, "typed" wins over "theirs", but their 7 beside it is kept.
test.for<[string, Change, string, string]>([
  ['each changed another cell', typed, 'a,b;1,2;3,9;5,6', 'a,b;1,2;3,9;typed,6'],
  ['both changed one cell', typed, 'a,b;1,2;3,4;theirs,7', 'a,b;1,2;3,4;typed,7'],
  ['they added rows and a column', typed, 'a,new,b;0,x,0;1,x,2;3,x,4;5,x,6', 'a,new,b;0,x,0;1,x,2;3,x,4;typed,x,6'],
  ['they deleted other rows', typed, 'a,b;5,6', 'a,b;typed,6'],
  ['they deleted what was changed here', typed, 'b;2;4', 'a,b;1,2;3,4;typed,6'],
  ['a row was deleted here', (table) => edit.deleteRow(table, 1), 'A,b;1,2;3,9;5,6;7,8', 'A,b;1,2;5,6;7,8'],
  ['a column was added here', edit.appendColumn, 'a,b;1,2;x,y,z;3,4;5', 'a,b,New Column;1,2,;x,y,,z;3,4,;5,,'],
])('with what others changed meanwhile: %s', ([, change, others, merged]) => {
  const before = tableOf('a,b;1,2;3,4;5,6')
  // The others' table is passed as bare cells without ids, so the merge has to find out by itself
  // which rows and columns are the same.
  expect(textOf(withOthersChanges(cellsOf(before), change(before), cellsOf(tableOf(others))))).toBe(merged)
})
