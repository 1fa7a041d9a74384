/*
 * Checks how a drill judges its source and how it narrows a table's settings, on plain numbers
 * without drawing anything. Each case overlays a small change on the three-row TABLE.
 */
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { expect, test } from 'vitest'
import { type DrilledRows, drillSourceOf, withDrilledRows } from './drill-step'

type Settings = OrvekDataTableProps<number>
const TABLE: Settings = { data: [1, 2, 3], columns: [{ id: 'a' }, { id: 'b' }], getRowId: String }
/**
 * Two rows are loaded here, so the counts below are measured against 2, not the 3 in TABLE.
 */
const appended = (hasNextPage: boolean, totalItems?: number): Partial<Settings> => ({
  query: { mode: 'controlled-append', pagination: { rows: [1, 2], hasNextPage, totalItems } },
})

// A total is reported only when it exceeds the rows at hand: 9 over 3 counts, 2 over 2 gives null.
// In the last case totalItems is unknown and taken as infinite, so more pages are assumed.
test.for<[Partial<Settings>, boolean, number | null]>([
  [{}, false, null],
  [{ coverage: { total: 3, matched: 9, cap: 5 } }, false, 9],
  [{ facets: { totalRows: 2 } }, false, null],
  [appended(false, 2), false, null],
  [appended(true, 2), true, null],
  [appended(false, 40), true, 40],
  [appended(false), true, null],
])('a drill over a table with %j: paged %s, of %s', ([change, paged, total]) => {
  expect(drillSourceOf({ ...TABLE, ...change })).toMatchObject({ paged, total })
})

const FEWER: DrilledRows<number> = { rows: [2], narrow: () => [2], hiddenColumns: ['b'], refusal: null }

test('the table keeps what the drill leaves, and no word on the rows before', () => {
  const coverage = { loaded: 3, total: 9 }
  const drilled = withDrilledRows({ ...TABLE, coverage }, FEWER)
  expect(drilled).toMatchObject({ data: [2], columns: [{ id: 'a' }] })
  expect(drilled.coverage).toBeUndefined()
  // A refused drill leaves the coverage as the very same object.
  const refused = withDrilledRows({ ...TABLE, coverage }, { ...FEWER, refusal: 'Too many rows' })
  expect(refused.coverage).toBe(coverage)
  const pages = { ...TABLE, ...appended(false, 2) }
  expect(withDrilledRows(pages, FEWER)).toMatchObject({ query: { pagination: { rows: [2], totalItems: 1 } } })
})
