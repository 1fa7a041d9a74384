/*
 * Runs the stepwise matching to its end and compares the ids found, with their order. The shared
 * rows span several slices, so a slice that is skipped, repeated or misplaced shows in the result.
 * The last test brings four rows of its own to look at sorting alone.
 */
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { ROWS_PER_STEP, runAtOnce } from '@quendal/kit/run-in-slices'
import { expect, test } from 'vitest'
import { matchSteps } from './match-rows'

interface Item {
  readonly id: number
  readonly name: string
  readonly kind: string
}
const COLUMNS: TableColumn<Item>[] = [{ accessorKey: 'name' }, { accessorKey: 'kind' }, { accessorKey: 'id' }]
/**
 * Two full slices and a third of five rows. One row of the second slice is named "oak", and the
 * fourth row of each slice is of that kind.
 */
const ITEMS: Item[] = Array.from({ length: ROWS_PER_STEP * 2 + 5 }, (_, id) => ({
  id,
  name: id === ROWS_PER_STEP + 1 ? 'oak' : `tree ${id}`,
  kind: id % ROWS_PER_STEP === 3 ? 'oak' : 'elm',
}))

const BLANK: TableQueryState = {
  page: 1,
  pageSize: 0,
  search: '',
  searchMatchMode: 'contains',
  anyOf: '',
  layeredFilters: [],
  columnFilters: {},
  sort: null,
}
const found = (state: Partial<TableQueryState>, anyOfIds?: string[]) =>
  runAtOnce(matchSteps(ITEMS, COLUMNS, { ...BLANK, ...state }, { anyOfIds })).map(({ id }) => id)

test('rows of all slices are found, the best match first unless something is sorted', () => {
  const all = [3, ROWS_PER_STEP + 1, ROWS_PER_STEP + 3, ROWS_PER_STEP * 2 + 3]
  // The very name beats a match in `kind`, whose role is "other", so the row from the second slice
  // comes before row 3.
  expect(found({ search: 'oak' })).toEqual([all[1], all[0], all[2], all[3]])
  expect(found({ search: 'oak', sort: { id: 'id', direction: 'desc' } })).toEqual(all.toReversed())
  expect(found({ anyOf: 'oak' }, ['kind'])).toEqual([all[0], all[2], all[3]])
  expect(found({ columnFilters: { kind: { kind: 'select', value: 'oak' } }, search: '3' })).toEqual([3, all[2], all[3]])
})

test('equal rows are in the order of the next sort', () => {
  const rows = ['b2', 'a1', 'b1', 'a2'].map((name, id) => ({ id, name, kind: name.charAt(0) }))
  const sort = { id: 'kind', direction: 'desc' } as const
  const options = { thenSorts: [{ id: 'name', direction: 'asc' } as const] }
  const sorted = runAtOnce(matchSteps(rows, COLUMNS, { ...BLANK, sort }, options))
  // Sorting by name first gives a1, a2, b1, b2; sorting that by kind, descending, moves the b rows
  // up and keeps 1 before 2.
  expect(sorted.map(({ name }) => name)).toEqual(['b1', 'b2', 'a1', 'a2'])
})
