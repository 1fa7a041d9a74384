/*
 * Puts totals questions to scripted stores that note each call, so the tests can check what was
 * sent as well as what was answered. The own-table tests write columns by label and expect keys in
 * the calls and labels in the groups. Others check the limits that are tried, the refusals, the
 * number of calls and the conditions for built-in tables. No real store takes part.
 */
import { listOf, recordOf, recordsOf } from '@quendal/data/stored-values'
import type { RecordsResult, TableField } from '@quendal/data/types'
import { expect, test } from 'vitest'
import { refused, scriptedRecords } from '../../testing/scripted-store'
import { columnsFromFields } from '../columns'
import { askBuiltInTableTotals, askOwnTableTotals, builtInTotalsMatch, rankByMeasure, type TotalsQuestion } from '.'

const field = (key: string, label: string): TableField => ({ id: key, key, label, type: 'range' })
/**
 * Labels and keys differ only in their capital, so a name that was not translated shows up in the
 * comparison.
 */
const FRAME = columnsFromFields([field('fee', 'Fee'), field('city', 'City')], null, new Map())
const COUNT = { measures: [{ op: 'count' }] }

/** A store with so many groups, which gives at most `most` of them. */
function storeWith(groups: number, most = Number.POSITIVE_INFINITY) {
  return scriptedRecords({
    record_aggregate({ p_limit, p_group_by }) {
      const limit = Number(p_limit)
      // The wording matters: own-table totals can read their next limit from "at most 100".
      if (limit > most) return refused('54000', { message: `A read gives at most ${most} groups.` })
      // Without a group there is one row for the whole table, however many groups the store has.
      const count = listOf(p_group_by).length > 0 ? groups : 1
      return Array.from({ length: Math.min(count, limit) }, (_, index) => ({
        groups: { city: index },
        measures: { count: 1 },
        row_count: 1,
      }))
    },
    // Takes no account of a limit, so a grouped question about the past gets both cities back.
    record_aggregate_as_of: ({ p_group_by }) => [
      { bucket: p_group_by ? 'Porto' : null, result: 7, row_count: 7 },
      ...(p_group_by ? [{ bucket: 'Rome', result: 2, row_count: 2 }] : []),
    ],
  })
}

const sayingOf = <Data>(result: RecordsResult<Data>) => (result.ok ? result.data : result.error.message)

async function ask(store: ReturnType<typeof storeWith>, question: Partial<TotalsQuestion>) {
  const answer = await askOwnTableTotals(store.records, 't', FRAME, { ...COUNT, ...question })
  // One limit for each call, in the order of the calls, which shows how the probe went on.
  const limits = store.argsOf('record_aggregate').map(({ p_limit }) => p_limit)
  if (!answer.ok) return answer.error.message
  const { groups, truncated, groupsTotal } = answer.data
  return [limits, groups.length, truncated, groupsTotal]
}

// Each case gives the groups in the store, the most it gives in a call, the question, and then the
// limits tried, the groups answered, truncated and groupsTotal. In the last case 1000 come back
// full, 2501 is refused and 2000 come back full, so there may be more and no count is given.
test.for<[string, number, number, Partial<TotalsQuestion>, unknown[]]>([
  ['the usual limit', 300, 1e9, {}, [[201], 200, true, undefined]],
  ['all groups', 150, 1e9, {}, [[201], 150, false, 150]],
  ['7.9 groups', 8, 1e9, { limit: 7.9 }, [[8], 7, true, undefined]],
  ['a store that gives less', 300, 100, {}, [[201, 100], 100, true, undefined]],
  ['a store that gives less than there could be', 60, 100, {}, [[201, 100], 60, false, 60]],
  ['more than the first call asks for', 3000, 1e9, { limit: 2500 }, [[1000, 2501], 2500, true, undefined]],
  ['more than the store gives', 3000, 2000, { limit: 2500 }, [[1000, 2501, 2000], 2000, true, undefined]],
])('%s', async ([, groups, most, question, answer]) => {
  // Grouped by default, because an ungrouped question would get a single row whatever the store
  // holds.
  expect(await ask(storeWith(groups, most), { groupBy: ['City'], ...question })).toEqual(answer)
})

test.for<[string, Partial<TotalsQuestion>]>([
  ['A totals question names at least one measure, such as { op: "count" }.', { measures: [] }],
  ['A totals question names at least one measure, such as { op: "count" }.', { measures: [null as never] }],
  [
    'where needs a list of conditions, such as { column: "status", op: "eq", value: "Open" }.',
    { where: [null as never] },
  ],
  ["A totals question's limit is a whole number of groups, 1 or more.", { limit: 0 }],
  ["A totals question's limit is a whole number of groups, 1 or more.", { limit: '10' as never }],
  ['This table has no column "town".', { groupBy: ['town'] }],
  ['This question has no measure called "sum_fee" to rank by.', { order: { measure: 'sum_fee' } }],
  [
    "A question about the past (asOf) takes one measure of the store's twelve and at most one group, with no period and no comparison.",
    { asOf: '2026-01-01', groupBy: ['city', 'fee'] },
  ],
  [
    'A question about the past (asOf) can only narrow by equal values (op "eq").',
    { asOf: '2026-01-01', where: [{ column: 'fee', op: 'neq', value: 1 }] },
  ],
])('refuses before any read: %s', async ([sentence, question]) => {
  const store = storeWith(1)
  expect(await ask(store, question)).toBe(sentence)
  // The sentence alone would not show that the refusal came before a read; the empty list of calls
  // does.
  expect(store.sent).toEqual([])
})

test('measures and groups answer to the names that were written, and are asked for by their keys', async () => {
  const store = scriptedRecords({
    // Answers under the name that the measure was sent with, so the test fails if as is missing
    // from the call.
    record_aggregate: ({ p_measures }) => [
      { groups: { city: 'Porto', due_month: '2026-10' }, measures: { [recordsOf(p_measures)[0]?.as as string]: 7 } },
    ],
  })
  const frame = columnsFromFields([field('fee', 'Fee'), field('city', 'City'), field('due', 'Due on')], null, new Map())
  // The group is a lone string, against its type, and has to work like a list of one. The order
  // uses the written name sum_Fee, not one made from the key.
  const answer = await askOwnTableTotals(store.records, 't', frame, {
    measures: [{ op: 'sum', key: 'Fee' }],
    groupBy: 'City' as never,
    bucket: { key: 'Due on', by: 'month' },
    order: { measure: 'sum_Fee' },
  })
  // The month's group is renamed too: due_month comes back as Due on_month.
  expect(sayingOf(answer)).toMatchObject({
    groups: [{ groups: { City: 'Porto', 'Due on_month': '2026-10' }, measures: { sum_Fee: 7 } }],
  })
  // The key is now "fee", so as has to keep the name sum_Fee; desc is the direction when none is
  // given.
  expect(store.argsOf('record_aggregate')[0]).toMatchObject({
    p_measures: [{ op: 'sum', key: 'fee', as: 'sum_Fee', order: 'desc' }],
    p_group_by: ['city'],
    p_bucket: { key: 'due', by: 'month' },
  })
})

test('the ranking measure alone carries the order', () => {
  const ratio = { op: 'ratio', of: { op: 'sum', key: 'fee' }, per: { op: 'count' }, as: 'each' }
  // The count brings an order of its own, which has to go once another measure ranks the groups.
  const measures = [{ op: 'count', order: 'asc' as const }, { op: 'sum', key: 'fee' }, ratio]
  // The ratio comes back as it was, since derived measures are passed through.
  expect(sayingOf(rankByMeasure(measures, { measure: 'sum_fee' }))).toEqual([
    { op: 'count' },
    { op: 'sum', key: 'fee', order: 'desc' },
    ratio,
  ])
  expect(sayingOf(rankByMeasure(measures, { measure: 'each' }))).toContain('"each" is worked out from others.')
})

test('totals cost a further call only for groups, and none for running totals', async () => {
  const callsFor = async (question: Partial<TotalsQuestion>) => {
    const store = storeWith(3)
    const answer = await askOwnTableTotals(store.records, 't', FRAME, { ...COUNT, totals: true, ...question })
    return [store.sent.length, answer.ok && answer.data.totals?.row_count]
  }
  // A running total has a value for each group but none over all of them, so asking for totals
  // adds nothing here.
  const running = { op: 'running_total', of: { op: 'count' } }
  // Ungrouped, the first row is already the total, so one call is enough. With groups a second
  // call follows. The running total stays at one call and has no totals.
  expect(
    await Promise.all([{}, { groupBy: ['city'] }, { groupBy: ['city'], measures: [running] }].map(callsFor)),
  ).toEqual([
    [1, 1],
    [2, 1],
    [1, undefined],
  ])
})

test('a question about the past sends the keys of its columns', async () => {
  const store = storeWith(1)
  const answer = await askOwnTableTotals(store.records, 't', FRAME, {
    ...COUNT,
    asOf: '2026-01-01',
    groupBy: ['City'],
    where: [{ column: 'Fee', op: 'eq', value: 5 }],
    limit: 1,
    totals: true,
  })
  // The first call is the grouped one; the second, for the totals, has no group.
  expect(store.argsOf('record_aggregate_as_of')[0]).toMatchObject({ p_group_by: 'city', p_match: { fee: 5 } })
  // The store gives Porto and Rome, and the limit of 1 keeps Porto. The count of 2 is still known,
  // and the totals come from the ungrouped row.
  expect(sayingOf(answer)).toEqual({
    groups: [{ groups: { City: 'Porto' }, measures: { count: 7 }, row_count: 7 }],
    truncated: true,
    groupsTotal: 2,
    totals: { measures: { count: 7 }, row_count: 7 },
  })
})

const on = (op: string, value?: unknown, column = 'due') => ({ column, op, value })

// The __proto__ case uses JSON.parse because that makes an own key, while an object literal would
// set the prototype. The refused cases are eq with a bound, the same bound twice, and empty turned
// off.
test.for<[ReturnType<typeof on>[], unknown]>([
  [[], undefined],
  [[on('gte', 1), on('lt', 2), on('in', 'a', 'city')], { due: { from: 1, to: 2 }, city: ['a'] }],
  [[on('empty')], { due: null }],
  [[on('eq', 1, '__proto__')], JSON.parse('{"__proto__":1}')],
  [[on('eq', 1), on('lt', 2)], expect.stringContaining('"due" has two.')],
  [[on('gte', 1), on('gte', 2)], expect.stringContaining('"due" has two.')],
  [[on('empty', false)], expect.stringContaining('"empty" on "due" is not one of them.')],
])('a built-in table is narrowed by %j', ([where, match]) => {
  expect(sayingOf(builtInTotalsMatch(where))).toEqual(match)
})

test("a built-in table's groups that were folded together are left out, and tell that there are more", async () => {
  const row = (kind: string, count: number) => ({
    kind,
    groups: { status: kind },
    measures: { count },
    row_count: count,
  })
  // The 3 rows in "other" belong to folded groups: 5 and 3 make the total of 8.
  const store = scriptedRecords({
    drill_ask: { rows: [row('group', 5), row('other', 3), row('total', 8)] },
  })
  const answer = await askBuiltInTableTotals(store.records, 'task', { ...COUNT, groupBy: ['status'], totals: true })
  // The folded row is missing from the groups but still counts in the totals, so 5 and 8 differ on
  // purpose.
  expect(sayingOf(answer)).toMatchObject({ groups: [{ row_count: 5 }], truncated: true, totals: { row_count: 8 } })
  // The question sets no limit, so the usual 200 is sent.
  expect(recordOf(store.sent[0]?.args.p_question)).toMatchObject({ by: ['status'], limit: 200 })
})
