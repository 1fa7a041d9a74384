/*
 * Checks how a run of values is recognised and carried on, then how a fill over a small grid turns
 * into patches and a one-sentence summary. The first two tables call the series functions
 * directly; the later ones go through planFill and planFillDown with a made-up grid, comparing the
 * values written and the wording together. Rectangles name their first and last places
 * inclusively, counted from 0.
 */
import type { CellRect } from '@quendal/data-table/rules/cells/cell-patch'
import { expect, test } from 'vitest'
import { continueSeries, detectFillSeries } from './detect-series'
import { planFill, planFillDown } from './plan-fill'

// The start is the last value of the list, so 12 steps of -0.1 from 0.9 give -0.3 without a binary
// remainder. A negative count walks back: one step before 2 in a run falling by 1 is 3.
test.for<[readonly unknown[], number, unknown]>([
  [[1, 2, 3], 1, 4],
  [[0.1, 0.2, 0.3], 1, 0.4],
  [[0.1, 0.2, 0.3], 7, 1],
  [[1.1, 1, 0.9], 12, -0.3],
  [[5, 5], 3, 5],
  [[3, 2], -1, 3],
  [[1e-7, 2e-7], 1, 3e-7],
  [[1e300, 2e300], 1, 3e300],
  [['2026-01-31', '2026-02-01'], 27, '2026-02-28'],
  [['2026-03-01T09:00:00+02:00', '2026-03-08T09:00:00+02:00'], 1, '2026-03-15T09:00:00+02:00'],
  [[new Date('2026-01-01'), new Date('2026-01-03')], 1, new Date('2026-01-05')],
])('%j, %i steps on: %s', ([values, steps, expected]) => {
  expect(continueSeries(detectFillSeries(values), values.at(-1), steps)).toEqual(expected)
})

// A single value has no step, uneven steps settle on none, and one text among numbers spoils the
// run. Dates must also be written alike, and 30 February is no day at all.
test.for([
  [[1]],
  [[1, 2, 4]],
  [[1, '2', 3]],
  [['Item 1', 'Item 2']],
  [['2026-01-01', '2026-01-02T00:00']],
  [['2026-02-30', '2026-03-01']],
  [[null, null]],
])('%j is no series', ([values]) => expect(detectFillSeries(values ?? [])).toEqual({ kind: 'none' }))

const rect = (top: number, left: number, bottom = top, right = left): CellRect => ({ top, left, bottom, right })

/** A grid of the columns a, b, c and so on, of which c can't be written. */
function grid(cells: readonly (readonly unknown[])[]) {
  // With no rows the length is undefined, and the slice then keeps all six letters: the empty grid
  // has columns but no rows.
  const columnIds = [...'abcdef'].slice(0, cells[0]?.length)
  return {
    columnIds,
    rowIds: cells.map((_, row) => `r${row}`),
    // A place outside the cells reads as undefined, while the word "unreadable" throws, to stand
    // for a cell whose value can't be had.
    valueAt(row: number, column: number) {
      const value = cells[row]?.[column]
      if (value === 'unreadable') throw new Error('no value')
      return value
    },
    isColumnWritable: (id: string) => id !== 'c',
  }
}

const column = (...values: unknown[]) => grid(values.map((value) => [value]))

// Name, grid, source, target, values in the order they are written, summary. In the upward pattern
// the source is rows 3 and 4, so row 2 takes "b", row 1 "a" and row 0 "b": the pattern joins the
// source without a break.
test.for<[string, ReturnType<typeof grid>, CellRect, CellRect, readonly unknown[], string]>([
  ['no series repeats', column(1, 2, 4, 0, 0), rect(0, 0, 2), rect(3, 0, 4), [1, 2], 'Filled 2 cells down 1 column.'],
  ['a series goes on upwards', column(0, 0, 5, 7), rect(2, 0, 3), rect(0, 0, 1), [1, 3], 'Filled 2 cells up 1 column.'],
  [
    'a pattern repeats upwards from its end',
    column(0, 0, 0, 'a', 'b'),
    rect(3, 0, 4),
    rect(0, 0, 2),
    ['b', 'a', 'b'],
    'Filled 3 cells up 1 column.',
  ],
  [
    'the target may hold the source',
    grid([['x', '', '']]),
    rect(0, 0),
    rect(0, 0, 0, 2),
    ['x'],
    'Filled 1 cell right across 1 column. Skipped 1 cell that could not be filled.',
  ],
  [
    'past the last row',
    column('x', ''),
    rect(0, 0),
    rect(1, 0, 3),
    ['x'],
    'Filled 1 cell down 1 column. Ignored 2 cells outside the table.',
  ],
  [
    'an unreadable value leaves its cells alone',
    column('unreadable', 'y', '', ''),
    rect(0, 0, 1),
    rect(2, 0, 3),
    ['y'],
    'Filled 1 cell down 1 column. Skipped 1 cell that could not be filled.',
  ],
  [
    'apart',
    column(1, 0, 0),
    rect(0, 0),
    rect(2, 0),
    [],
    'Filled 0 cells because the fill area does not touch the selection.',
  ],
  ['an empty table', grid([]), rect(0, 0), rect(1, 0), [], 'Filled 0 cells because the table is empty.'],
])('fill: %s', ([, cells, source, target, values, summary]) => {
  const result = planFill({ ...cells, source, target })
  expect([result.patches.map(({ value }) => value), result.summary]).toEqual([values, summary])
})

// The first range has two rows below its top one: a and b take four cells, and the two in c are
// refused. The last range ends above its start.
test.for<[CellRect, number, string]>([
  [rect(0, 0, 2, 2), 4, 'Filled 4 cells down 2 columns. Skipped 2 cells that could not be filled.'],
  [rect(1, 0, 1, 2), 0, 'Filled 0 cells because the selection is a single row.'],
  [rect(2, 0, 1, 0), 0, 'Filled 0 cells because the selection is not a rectangle.'],
])('fill down of %j', ([range, count, summary]) => {
  const cells = grid([
    [1, 'x', 'y'],
    [0, 0, 0],
    [0, 0, 0],
  ])
  const result = planFillDown({ ...cells, range })
  expect([result.patches.length, result.summary]).toEqual([count, summary])
  // The third column's "y" must never turn up. For the two refused ranges there are no patches, so
  // this holds by itself and the count above does the checking.
  expect(result.patches.every(({ value }) => value === 1 || value === 'x')).toBe(true)
})
