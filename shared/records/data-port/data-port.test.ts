import type { RecordsResult, TableField } from '@quendal/data/types'
import { beforeAll, expect, test, vi } from 'vitest'
import { scriptedRecords } from '../testing/scripted-store'
import {
  columnsFromFields,
  findColumn,
  readTableColumns,
  sortSpecFor,
  type WhereClause,
  whereClauseFilter,
  whereListFilter,
} from '.'

// The store reads a moment without a zone in UTC, wherever the page is.
beforeAll(() => void vi.stubEnv('TZ', 'America/New_York'))

const field = (key: string, more: Partial<TableField> = {}): TableField => ({
  id: `f-${key}`,
  key,
  label: key,
  type: 'text',
  ...more,
})

const FIELDS = [
  field('due_date', { label: 'Due Date', type: 'range', config: { kind: 'date' } }),
  field('sent', { type: 'range', config: { kind: 'datetime' } }),
  field('fee', { type: 'range', format: 'currency' }),
  field('sum', { type: 'formula' }),
  field('status', { type: 'list' }),
  field('state', { label: 'Status' }),
  field('note_one', { label: 'Stage' }),
  field('note_two', { label: ' stage' }),
  field('buyer', { label: 'Buyer "B"', type: 'relation', relation_target: 'customers' }),
  field('_own'),
]
const FRAME = columnsFromFields(FIELDS, 'f-state', new Map())

test.for([
  ['due_date', false, 'due_date'],
  [' DUE  DATE ', false, 'due_date'],
  ['status', false, 'status'],
  ['stage', false, undefined],
  ['due', false, undefined],
  ['due', true, 'due_date'],
  ['note', true, undefined],
  ['constructor', false, undefined],
  ['__', false, undefined],
  ['_own', false, undefined],
  [7, false, undefined],
] as const)('the name %j (by its beginning: %s) finds %s', ([name, prefix, key]) => {
  expect(findColumn(FRAME.columns, name, { prefix })?.key).toBe(key)
})

const answerOf = <Data>(result: RecordsResult<Data>) => (result.ok ? result.data : result.error.message)
const ref = (key: string) => ({ field: `f-${key}` })
const within = (key: string, bounds: object) => ({ op: 'within', args: [ref(key), { const: bounds }] })
const compared = (op: string, key: string, value: unknown) => ({ op, args: [ref(key), { const: value }] })
const empty = (key: string) => ({ op: 'empty', args: [ref(key)] })
const not = (node: object) => ({ op: 'not', args: [node] })

test.for<[string, string, unknown, unknown]>([
  ['fee', 'eq', null, empty('fee')],
  ['fee', 'neq', null, not(empty('fee'))],
  ['fee', 'neq', 5, compared('ne', 'fee', 5)],
  ['due date', 'lt', '2026-10-06', within('due_date', { to: '2026-10-06' })],
  ['due date', 'lte', '2026-12-31', within('due_date', { to: '2027-01-01' })],
  ['sent', 'gt', '2026-10-06T10:00:00Z', within('sent', { from: '2026-10-06T10:00:00.001Z' })],
  ['sent', 'lte', '2026-10-06', within('sent', { to: '2026-10-07' })],
  ['sent', 'lte', '2026-10-06T10:00', within('sent', { to: '2026-10-06T10:00:00.001Z' })],
  ['Due Date', 'lt', '2026-02-31', '"Due Date" is a date, so lt needs a date like 2026-10-06.'],
  ['Due Date', 'lt', '1', '"Due Date" is a date, so lt needs a date like 2026-10-06.'],
  ['Due Date', 'gte', 'soon', '"Due Date" is a date, so gte needs a date like 2026-10-06.'],
  ['fee', 'gt', ' 10 ', compared('gt', 'fee', 10)],
  ['sum', 'gt', 10, compared('gt', 'sum', 10)],
  ['state', 'gt', 10, '"state" holds text, so it cannot be compared with gt.'],
  ['state', 'gt', 'ten', 'gt on "state" needs a number.'],
  ['state', 'contains', 'a.b', compared('matches', 'state', 'a\\.b')],
  ['state', 'contains', '', 'contains on "state" needs the words to look for.'],
  ['status', 'in', [], { op: 'or', args: [] }],
  ['status', 'not_in', ['a', null], not({ op: 'or', args: [compared('eq', 'status', 'a'), empty('status')] })],
  ['status', 'in', 'a', 'in on "status" needs a list of values.'],
  ['status', 'empty', false, not(empty('status'))],
  ['status', 'constructor', 1, '"constructor" is not a filter this store knows.'],
  ['nothing', 'eq', 1, 'This table has no column "nothing".'],
])('%s %s %j', ([column, op, value, answer]) => {
  expect(answerOf(whereClauseFilter({ column, op, value }, FRAME))).toEqual(answer)
})

test('all conditions hold together, and the first that is wrong refuses all', () => {
  const [one, other]: WhereClause[] = [
    { column: 'fee', op: 'eq', value: 1 },
    { column: 'sum', op: 'eq', value: 2 },
  ]
  const wrong = { column: 'fee', op: 'like' }
  expect(
    [[], [one], [one, other], [one, wrong]].map((where) => answerOf(whereListFilter(where as WhereClause[], FRAME))),
  ).toEqual([
    undefined,
    compared('eq', 'fee', 1),
    { op: 'and', args: [compared('eq', 'fee', 1), compared('eq', 'sum', 2)] },
    '"like" is not a filter this store knows.',
  ])
})

test('a sort says how its values are compared, and never goes by a link', () => {
  const sorted = (...columns: string[]) =>
    answerOf(
      sortSpecFor(
        columns.map((column) => ({ column, direction: 'desc' })),
        FRAME,
      ),
    )
  expect(sorted('due date', 'fee', 'Status')).toEqual('This table has no column "Status".')
  expect(sorted('due date', 'fee', 'state')).toMatchObject([{ as: 'date' }, { as: 'number' }, { as: 'text' }])
  expect(sorted('fee', 'buyer')).toBe('"Buyer "B"" is a link, so the store cannot sort by it.')
  expect([undefined, 7 as never].map((sort) => answerOf(sortSpecFor(sort, FRAME)))).toEqual([
    [],
    expect.stringContaining('needs a list'),
  ])
})

test('the columns come before their choices, and without those that can’t be read', async () => {
  const { records } = scriptedRecords({
    applicable_fields: FIELDS.map((data) => ({ id: data.id, data })),
    read_records_by_ids: [{ id: 't', document: { title_field: 'state' } }],
    field_options: [
      { id: 'a', label: 'Open', deleted_at: null, metadata: {} },
      { id: 'b', label: 'Old', deleted_at: null, metadata: { retired: true } },
    ],
  })
  const { frame, full } = readTableColumns(records, 't')
  const [fast, whole] = await Promise.all([frame, full])
  const statusIn = (read: typeof fast) => (read.ok ? read.data.columns.find(({ key }) => key === 'status') : undefined)
  expect(statusIn(fast)).not.toHaveProperty('choices')
  expect(statusIn(whole)).toMatchObject({
    choices: [{ value: 'a', label: 'Open' }],
    formerChoices: [{ value: 'b', label: 'Old' }],
  })
  expect(whole.ok && whole.data.columns.filter(({ title }) => title).map(({ key }) => key)).toEqual(['state'])
})
