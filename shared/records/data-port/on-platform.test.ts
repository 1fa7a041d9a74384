import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test } from 'vitest'
import { madeTable, namesIn, recordsOnPlatform } from '../testing/on-platform'
import { dataOf } from '../testing/results'
import { askOwnTableTotals, readTableColumns, type WhereClause, whereListFilter } from '.'

const platform = await sharedPlatform()
const ada = await recordsOnPlatform(platform, DEMO_PEOPLE.ada)

const { table_id } = await madeTable(ada, {
  fields: [
    { key: 'fee', label: 'Fee', type: 'number' },
    { key: 'due', label: 'Due on', type: 'date' },
    { key: 'city', label: 'City' },
  ],
  rows: [
    { name: 'a', fee: 5, due: '2026-10-05', city: 'Porto' },
    { name: 'b', fee: 7, due: '2026-10-06', city: 'Porto' },
    { name: 'c', fee: 9, due: '2026-10-07', city: 'İzmir' },
    { name: 'd' },
  ],
})
const frame = await dataOf(readTableColumns(ada, table_id).full)

test.for<[string, WhereClause['op'], unknown, string]>([
  ['due on', 'lte', '2026-10-06', 'ab'],
  ['due on', 'lt', '2026-10-06', 'a'],
  ['due on', 'gt', '2026-10-06', 'c'],
  ['fee', 'gte', '7', 'bc'],
  ['city', 'contains', 'OR', 'ab'],
  ['city', 'contains', 'izmir', 'c'],
  ['city', 'eq', null, 'd'],
  ['city', 'in', ['İzmir', null], 'cd'],
  ['city', 'in', [], ''],
  ['city', 'not_in', [], 'abcd'],
  ['city', 'empty', false, 'abc'],
])('%s %s %j finds the rows "%s"', async ([column, op, value, names]) => {
  const filter = await dataOf(Promise.resolve(whereListFilter([{ column, op, value }], frame)))
  expect(
    namesIn(await dataOf(ada.list({ table_id, filter })))
      .sort()
      .join(''),
  ).toBe(names)
})

test('groups are ranked, cut and summed up by the store', async () => {
  const answer = await dataOf(
    askOwnTableTotals(ada, table_id, frame, {
      measures: [{ op: 'sum', key: 'Fee' }],
      groupBy: ['City'],
      where: [{ column: 'city', op: 'empty', value: false }],
      order: { measure: 'sum_Fee' },
      limit: 1,
      totals: true,
    }),
  )
  expect(answer).toMatchObject({
    groups: [{ groups: { City: 'Porto' }, measures: { sum_Fee: 12 } }],
    truncated: true,
    totals: { measures: { sum_Fee: 21 }, row_count: 3 },
  })
})
