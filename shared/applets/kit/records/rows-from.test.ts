import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import { expect, test } from 'vitest'
import { rowsFrom } from './rows-from'

const NOTHING: TableQueryState = {
  ...{ page: 1, pageSize: 25, search: '', searchMatchMode: 'contains', anyOf: '' },
  ...{ layeredFilters: [], columnFilters: {}, sort: null },
}
const SEARCH = { state: { ...NOTHING, search: 'tea' } }
const APPLET = { from: 'applet' }

test.for([
  ['nothing is asked', { total: 600 }, {}, APPLET],
  ['nothing is asked of a long list', { total: 20_000 }, {}, APPLET],
  ['every row is here', { total: 600, hasMore: false }, SEARCH, APPLET],
  ['every row of a long list is here', { total: 20_000, hasMore: false }, SEARCH, APPLET],
  ['the length is unknown', { total: null }, SEARCH, { from: 'whole list', upTo: 10_000 }],
  ['somebody searches', { total: 600 }, SEARCH, { from: 'whole list', upTo: 10_000 }],
  ['a filter lists its choices', { total: 600 }, { needsAll: true }, { from: 'whole list', upTo: 10_000 }],
  ['a filter of a long list opens', { total: 20_000 }, { needsAll: true }, APPLET],
  ['rows are grouped', { total: 20_000 }, { isGrouped: true }, { from: 'whole list', upTo: 50_000 }],
  [
    'somebody searches a long list',
    { total: 20_000 },
    SEARCH,
    { from: 'source', question: { options: { search: 'tea' }, isWhole: true } },
  ],
  [
    'somebody searches what was put away',
    { total: 20_000, options: { archived: true } },
    SEARCH,
    { from: 'whole list', upTo: 10_000 },
  ],
] as const)('where the rows come from when %s', ([, list, wanted, expected]) => {
  const whole = { options: {}, hasMore: true, ...list }
  expect(rowsFrom(whole, { state: NOTHING, isGrouped: false, needsAll: false, ...wanted }, [], () => [])).toEqual(
    expected,
  )
})

test('rows that an applet has picked out itself are all that there are', () => {
  expect(rowsFrom(undefined, { ...SEARCH, isGrouped: true, needsAll: true }, [], () => [])).toEqual(APPLET)
})
