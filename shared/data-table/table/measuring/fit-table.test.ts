/*
 * Checks which columns fold and how wide the others become, from given numbers and without
 * drawing. Each case changes the box width or a few settings of one shared request.
 */
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { expect, test } from 'vitest'
import { fitTable, type TableFitRequest } from './fit-table'

const COLUMNS: readonly TableColumn<object>[] = [
  { id: 'name' },
  { id: 'status' },
  { id: 'notes', keepInFit: true },
  { id: 'pinned' },
]

/**
 * The overrides are spread last, so they win. Tick boxes and actions take 36 + 64 = 100 pixels of
 * each box.
 */
function fitted(boxWidth: number, more: Partial<TableFitRequest<object>> = {}) {
  const { folded, plan } = fitTable({
    mode: 'grow',
    columns: COLUMNS,
    boxWidth,
    canFold: true,
    hasRows: true,
    selectionWidth: 36,
    actionsWidth: 64,
    customWidths: new Map(),
    userWidths: new Map(),
    kept: new Set(),
    automaticWidth: () => 200,
    floorOf: () => 100,
    ...more,
  })
  return [folded, Object.fromEntries(plan?.widths ?? [])]
}

test('a table fills its box, shrinks to what can be read, then folds from its end', () => {
  // The widths add up to the box less 100: 900, then 340. One pixel less and "status" folds;
  // "notes" goes after it because of keepInFit.
  expect(fitted(1000)).toEqual([[], { name: 460, status: 200, notes: 200, pinned: 40 }])
  expect(fitted(440)).toEqual([[], { name: 100, status: 100, notes: 100, pinned: 40 }])
  expect(fitted(439)).toEqual([['status'], { name: 199, notes: 100, pinned: 40 }])
  expect(fitted(250)).toEqual([['status', 'notes'], { name: 110, pinned: 40 }])
})

test('what a person keeps or sized stays, and phones scroll', () => {
  expect(fitted(439, { kept: new Set(['status']) })[0]).toEqual(['notes'])
  // A width set by a person is also that column's floor, so "notes" does not shrink below 180.
  expect(fitted(500, { userWidths: new Map([['notes', 180]]) })).toEqual([
    ['status'],
    { name: 180, notes: 180, pinned: 40 },
  ])
  expect(fitted(250, { canFold: false })[0]).toEqual([])
})
