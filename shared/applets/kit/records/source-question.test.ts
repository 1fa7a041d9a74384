import type { ListOptions } from '@quendal/data/entity'
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import type { ColumnFilter } from '@quendal/data-table/rules/filters/column-filter'
import { expect, test } from 'vitest'
import type { AppletColumn } from '../../contract'
import { sourceQuestion } from './source-question'

const column = (key: string, type: string, more: Partial<AppletColumn> = {}): AppletColumn => ({
  ...{ key, type, label: key, origin: 'custom', required: false, multi: false, readOnly: false },
  ...more,
})
const COLUMNS = [
  column('name', 'text'),
  column('amount', 'currency'),
  column('due', 'date'),
  column('sent', 'datetime'),
  column('paid', 'checkbox'),
  column('status', 'select', { choices: [{ value: 's1', label: 'Open' }] }),
  column('customer', 'relation'),
]
const NOTHING: TableQueryState = {
  ...{ page: 1, pageSize: 25, search: '', searchMatchMode: 'contains', anyOf: '' },
  ...{ layeredFilters: [], columnFilters: {}, sort: null },
}
const LINKS = [
  { token: 'record', id: 'c1', label: 'Acme' },
  { token: 'record', id: 'c2', label: 'Acme' },
  { token: 'record', id: 'c3', label: 'Émile Roux' },
  { token: 'record', id: 'c4', label: 'Emile & Sons' },
]
const ask = (state: Partial<TableQueryState>, own: ListOptions = {}) =>
  sourceQuestion(own, { ...NOTHING, ...state }, COLUMNS, () => LINKS)

test.for<[string, ColumnFilter, unknown]>([
  ['name', { kind: 'text', value: ' tea ' }, [{ op: 'contains', value: 'tea' }]],
  ['name', { kind: 'text', value: '', mode: 'not_empty' }, [{ op: 'empty', value: false }]],
  [
    'amount',
    { kind: 'number', min: 5, max: 9 },
    [
      { op: 'gte', value: 5 },
      { op: 'lte', value: 9 },
    ],
  ],
  ['amount', { kind: 'number', op: 'gt', min: 5 }, [{ op: 'gt', value: 5 }]],
  [
    'amount',
    { kind: 'number', op: 'ne', min: 5, max: 5 },
    [
      { op: 'neq', value: 5 },
      { op: 'empty', value: false },
    ],
  ],
  ['paid', { kind: 'boolean', value: false }, [{ op: 'in', value: [false, null] }]],
  ['status', { kind: 'select', value: '', values: ['Open', ''] }, [{ op: 'in', value: ['s1', null] }]],
  ['customer', { kind: 'select', value: 'Acme', negated: true }, [{ op: 'not_in', value: ['c1', 'c2'] }]],
  [
    'due',
    { kind: 'date', since: '2026-03-05T12:00:00', until: '2026-03-09T00:00:00' },
    [
      { op: 'gte', value: '2026-03-06' },
      { op: 'lt', value: '2026-03-09' },
    ],
  ],
  ['sent', { kind: 'date', since: '2026-03-05T12:00:00Z' }, [{ op: 'gte', value: '2026-03-05T12:00:00Z' }]],
])('of a source, the filter of %s asks %j', ([key, filter, where]) => {
  const expected = (where as object[]).map((condition) => ({ column: key, ...condition }))
  expect(ask({ columnFilters: { [key]: filter } })).toEqual({ options: { where: expected }, isWhole: true })
})

test('the question goes on top of what the applet asks', () => {
  const own: ListOptions = { where: [{ column: 'name', op: 'eq', value: 'x' }], sort: [{ column: 'due' }] }
  const state = { search: ' tea ', sort: { id: 'amount', direction: 'desc' as const } }
  expect(ask(state, own)).toEqual({
    options: { where: own.where, search: 'tea', sort: [{ column: 'amount', direction: 'desc' }] },
    isWhole: true,
  })
})

test.for([
  ['١٢٤٩٩', '12499'],
  ['شارع ١٥', 'شارع ١٥'],
])('a source is searched for %s as %s', ([search, sent]) => {
  expect(ask({ search })).toEqual({ options: { search: sent }, isWhole: true })
})

test.for<Partial<TableQueryState>>([
  { sort: { id: 'customer', direction: 'asc' } },
  { search: 'tea', searchMatchMode: 'whole_words' },
  { columnFilters: { customer: { kind: 'select', value: 'Gone' } } },
  { columnFilters: { name: { kind: 'text', value: 'tea', negated: true } } },
])('what a source can’t be asked is left to the table: %j', (state) => {
  expect(ask(state)).toEqual({ options: {}, isWhole: false })
})

test.for([
  ['emile', /“Émile Roux”/, { where: [{ column: 'customer', op: 'in', value: ['c3', 'c4'] }] }],
  ['Emilé &', /“Emile & Sons”/, { where: [{ column: 'customer', op: 'in', value: ['c4'] }] }],
  ['5 Mar 2026', /stored/, { search: '2026-03-05' }],
  ['1.234,50', /stored/, { search: '1234.5' }],
  ['12,5', /stored/, { search: '12.5' }],
  ['1.234,50 €', /stored/, { search: '1234.5' }],
  ['1 200,00', /stored/, { search: '1200' }],
] as const)('what is stored otherwise than "%s" can be asked for too', ([search, words, options]) => {
  const missed = { omission: expect.stringMatching(words), options }
  expect(ask({ search })).toEqual({ options: { search }, isWhole: true, missed })
})

test.for(['acme', 'émile r', '2026-03-05', '1200', '12.5', '06 12 34 56 78'])(
  '"%s" finds all that it means',
  (search) => {
    expect(ask({ search })).toEqual({ options: { search }, isWhole: true })
  },
)
