import type { Measure } from '@quendal/data/types'
import { describe, expect, test, vi } from 'vitest'
import {
  aggregateQuestionOf,
  type DrillAsk,
  drillAnswerOf,
  type MetricDescription,
  metricNameOf,
  readMetric,
  spreadWithheldMeasures,
} from '.'

const sum: Measure = { op: 'sum', key: 'amount' }
const bucket = { key: 'due', by: 'month' } as const

test.each<[Measure, string]>([
  [sum, 'sum_amount'],
  [{ ...sum, as: 'revenue' }, 'revenue'],
  [{ op: 'ratio', of: { op: 'count' }, per: sum }, 'ratio_count_per_sum_amount'],
  [{ op: 'running_total', of: sum }, 'running_total_sum_amount'],
  [{ op: 'active', start: 'began' }, 'active_began'],
  [{ op: 'goal', target: { field: 'aim' } }, 'goal_aim'],
  [{ op: 'goal', target: { value: 5 } }, 'goal'],
])('%j is named %s', (measure, name) => expect(metricNameOf(measure)).toBe(name))

test('notes on withheld measures that came with one group hold for all', () => {
  const _withheld = { sum_pay: { withheld: { reason: 'sensitive' }, label: 'Pay' } }
  const withheld = { sum_pay: { reason: 'sensitive', needs: null, or: null, label: 'Pay' } }
  const rows = [
    { groups: { a: 1 }, measures: { count: 1 } },
    { groups: { a: 2 }, measures: { count: 2, _withheld }, row_count: 2 },
  ]
  expect(spreadWithheldMeasures(rows)).toStrictEqual([
    { groups: { a: 1 }, measures: { count: 1 }, row_count: 0, withheld },
    { groups: { a: 2 }, measures: { count: 2 }, row_count: 2, withheld },
  ])
  expect(spreadWithheldMeasures(rows.slice(0, 1))).toStrictEqual([{ ...rows[0], row_count: 0 }])
})

test.each<[MetricDescription, object]>([
  [{ where: {} }, { show: ['count'] }],
  [
    { measure: { op: 'avg', of: 'age' }, compare: {} },
    { show: [{ op: 'avg', of: 'age' }], compare: { against: 'previous_period' }, window: { key: 'created_at' } },
  ],
  [
    {
      by: 'stage',
      bucket,
      measures: [{ op: 'count' }, sum],
      where: { a: 1 },
      compare: { period: 'month', to_date: true },
      limit: 5,
      organization: 'o',
    },
    {
      by: ['stage', 'due:month'],
      show: ['count', { op: 'sum', of: 'amount' }],
      where: { a: 1 },
      compare: { against: 'previous_period', period: 'month', to_date: true },
      window: { key: 'due' },
      limit: 5,
      organization: 'o',
    },
  ],
])('the question of %j', (metric, question) => expect(aggregateQuestionOf(metric)).toStrictEqual(question))

const answer = {
  rows: [
    {
      groups: { owner: 'u1', 'due:month': '2025-01-01', done: false },
      labels: { owner: 'Ada' },
      measures: { sum_amount: '12.5', max_due: '2025-01-09' },
      row_count: '2',
    },
    { kind: 'other', groups: { owner: null }, measures: {} },
    {
      kind: 'total',
      measures: { sum_amount: 20 },
      prior_measures: { sum_amount: '10' },
      delta: { sum_amount: { change_pct: 100 } },
      compare: { key: 'due' },
    },
  ],
}
const groupRows = [
  {
    groups: { owner: 'Ada', due_month: '2025-01-01', done: false },
    measures: { sum_amount: 12.5, max_due: '2025-01-09' },
    row_count: 2,
  },
  { groups: { owner: 'Other' }, measures: {}, row_count: 0 },
]

test('a drill’s answer may be read without its Other row, and ungrouped it is its total', () => {
  expect(drillAnswerOf(answer, { grouped: true, bucket, keepOther: false }).rows).toEqual(groupRows.slice(0, 1))
  const only = { groups: {}, measures: { count: 3 }, row_count: 3 }
  expect(drillAnswerOf([only], { grouped: false })).toEqual({ rows: [only], total: only })
})

describe('reading a metric', () => {
  const metric = { title: 'Sales', source: { token: 'deal' }, group_by: ['owner'], bucket, measures: [sum] }

  test('it comes back with its rows, totals and comparison', async () => {
    const ask = vi.fn<DrillAsk>(async () => ({ ok: true, data: answer }))
    const filter = { due: { relative: 'this_year' } }
    expect(
      await readMetric(ask, { ...metric, filter, compare: {}, answer_as: 'x' }, { timeZone: 'Asia/Tokyo' }),
    ).toEqual({
      ...metric,
      filter,
      rows: groupRows,
      totals: { current: 20, prior: 10, change_pct: 100 },
      compare: { key: 'due' },
      ms: expect.any(Number),
    })
    expect(ask.mock.calls).toMatchObject([
      [
        { kind: 'entity', token: 'deal' },
        { by: ['owner', 'due:month'], where: { due: { tz: 'Asia/Tokyo' } } },
      ],
    ])
  })

  test.each<[DrillAsk, Measure, object]>([
    [
      async () => ({ ok: false, error: { code: 'door', message: 'Not yours.' } }),
      sum,
      { refused: 'Not yours.', sqlstate: 'door' },
    ],
    [() => Promise.reject(new Error()), sum, { refused: 'This metric could not be read.' }],
    [
      async () => ({ ok: true, data: answer }),
      { op: 'ratio' },
      { refused: expect.stringContaining('ratio'), sqlstate: '22023' },
    ],
  ])('a metric that fails comes back with the reason (%#)', async (ask, measure, refusal) => {
    const asked = { ...metric, measures: [measure] }
    expect(await readMetric(ask, asked)).toEqual({ ...asked, ...refusal })
  })
})
