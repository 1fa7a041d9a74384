/*
 * Checks how a store's answer becomes a place, and how a stored opening view is reduced to its
 * usable parts. Each row overlays an answer on one with null data and no error.
 */
import { consoleLines } from '@quendal/data/testing/console'
import { expect, test } from 'vitest'
import type { StoreResponse } from './doors'
import { openingViewOf, placeOfResponse } from './places'

const THERE = { organization_id: 'o', kind: 'table' }
const FOUND = { state: 'found', organizationId: 'o', kind: 'table', path: null, live: true, resolvedId: 'asked' }
const unavailable = (why: string) => ({ state: 'unavailable', why })

// In the second row, -1 is no count, so `rowsVisible` is left out, while 0 in the third is kept. A
// view with only a cap yields no `opening`.
test.for<[Partial<StoreResponse>, object]>([
  [{}, { state: 'not-given' }],
  [{ data: { ...THERE, rows_visible: -1, opening_view: { cap: 5 } } }, FOUND],
  [
    { data: { ...THERE, live: false, resolved_id: 'x', rows_visible: 0 } },
    { ...FOUND, live: false, resolvedId: 'x', rowsVisible: 0 },
  ],
  [{ data: { kind: 'table' } }, unavailable('The record store answered something this page cannot read.')],
  [{ error: { message: 'Load failed' } }, unavailable('We could not reach your data.')],
  [{ error: { code: '42501', message: '' } }, unavailable('The record store refused to say where this is.')],
  [{ error: { code: 'PGRST202', message: 'x' } }, unavailable('The record store cannot say yet where things are.')],
])('the answer %j', ([answer, place]) => {
  // The absent door makes the code warn, so console warnings are expected here.
  consoleLines('warn')
  expect(placeOfResponse({ data: null, ...answer }, 'asked')).toEqual(place)
})

test('an opening view keeps only what can be drawn', () => {
  // A cap of 0 falls back to 200, whereas a group of 0 rows is a valid count.
  expect(openingViewOf({ cap: 0, layout: 'board', groups: [3, -1, '2', 0] })).toEqual({
    cap: 200,
    layout: 'board',
    groups: [3, 0],
  })
})
