/*
 * Pins the shapes of a drill's answers and follow-up questions: changes and shares, pivot columns,
 * the pareto cut and the plan of a chart. Rows come from `group` and questions from `ask`, which
 * lays a few fields over the empty question, so each case states just what matters to it. TOTAL
 * adds up and PRICE does not, and much of what is expected turns on that difference.
 */
import { expect, test } from 'vitest'
import { change, shareOf } from './change-and-share'
import { emptyQuestion } from './change-question'
import { cellsQuestion, chartPlan } from './chart-plan'
import type { DrillAnswerRow } from './drill-state'
import { paretoCut } from './pareto'
import { pivotColumns } from './pivot'
import type { DrillDimension, DrillMeasure, DrillQuestion, GroupValue } from './question'

/**
 * One group counts as one row, so the `row_count` of a merged column tells how many groups went
 * into it.
 */
const group = (ref: string, value: GroupValue, total: number): DrillAnswerRow => ({
  kind: 'group',
  groups: { [ref]: value },
  measures: { total },
  row_count: 1,
  distinct_groups: 1,
})
const TOTAL: DrillMeasure = { key: 'total', label: 'Total', additive: true }
const PRICE: DrillMeasure = { key: 'price', label: 'Price (avg)' }
const STATUS: DrillDimension = { key: 'status', label: 'Status', kind: 'choice' }
const CREATED: DrillDimension = { key: 'created', label: 'Created', kind: 'time' }
const ask = (question: Partial<DrillQuestion>): DrillQuestion => ({ ...emptyQuestion(), ...question })

test('a change against nothing has no percentage, and a share of nothing is none', () => {
  // The change is divided by the size of the base, not its signed value: from -10 to 8 is 18, and
  // 18 / 10 gives 1.8 rather than -1.8.
  expect([change(10, 0), change(8, -10), change(1, null)]).toEqual([
    { change: 10, pct: null },
    { change: 18, pct: 1.8 },
    { change: null, pct: null },
  ])
  expect([shareOf(1, 4), shareOf(1, 0), shareOf(null, 4)]).toEqual([0.25, null, null])
})

/**
 * `Date.UTC` carries months past December into the next years, so 0 is 2023-01-01 and 29 is
 * 2025-06-01.
 */
const monthOf = (at: number) => new Date(Date.UTC(2023, at)).toISOString().slice(0, 10)

test('the oldest periods share the first column, other values the last', () => {
  const question = ask({ by: ['status'], across: 'created:month' })
  // The newest month comes first here, while the totals 1 to 30 grow with time. The six oldest add
  // up to 1+2+3+4+5+6 = 21, which no other six would give.
  const months = Array.from({ length: 30 }, (_, at) => group('created:month', monthOf(at), at + 1)).reverse()
  const labels = (rows: readonly DrillAnswerRow[]) =>
    pivotColumns(question, { 'created:month': rows }, [CREATED], [TOTAL]) ?? []
  expect(labels(months)[0]).toMatchObject({
    label: '6 earlier',
    other: true,
    total: { row_count: 6, measures: { total: 21 } },
  })
  // The group without a date takes one of the 25 columns, so one more month has to join the
  // earlier ones: 1 merged, 23 months and "No value".
  const undated = labels([...months, group('created:month', null, 1)])
  expect([undated.length, undated[0]?.label, undated.at(-1)?.label]).toEqual([25, '7 earlier', 'No value'])
  expect(undated[0]?.says).toBe(
    'Showing the latest 23 of 30 periods; the 7 earlier ones are added together in the first column. Ask by a coarser period or a shorter window to see them one by one.',
  )
  const clients = ['a', 'b', 'c'].map((value) => group('client', value, 1))
  // With 1 as the limit, one client keeps its column and two are merged. Their price is null
  // because averages cannot be added.
  const columns = pivotColumns(ask({ by: ['status'], across: 'client' }), { client: clients }, [], [PRICE], 1)
  expect(columns?.at(-1)).toMatchObject({
    label: '2 more',
    says: 'Showing 1 of 3 columns; the other 2 are added together in the last column.',
    total: { measures: { price: null } },
  })
  expect(pivotColumns(question, {}, [], [])).toBeNull()
})

// Values are taken from the largest down until the share is reached: 50 + 30 is 80 of 100, so two
// suffice. A share of 2 can't be reached and takes them all, and a total below zero gives no cut.
test.for<[values: readonly number[], share: number, count: number | undefined]>([
  [[15, 50, 5, 30], 0.8, 2],
  [[0.1, 0.7, 0.2], 0.8, 2],
  [[50, 50], 2, 2],
  [[0, -1], 0.8, undefined],
])('of %j, %d are made by the largest %d', ([values, share, count]) => {
  const nodes = values.map((value, at) => ({ key: `${at}`, row: group('a', `${at}`, value) }))
  const total = group(
    'a',
    null,
    values.reduce((sum, value) => sum + value, 0),
  )
  expect(paretoCut(nodes, total, TOTAL, share)?.count).toBe(count)
  expect(paretoCut(nodes, total, PRICE, share)).toBeNull()
})

const OPTIONS = { dimensions: [STATUS, CREATED], measures: [TOTAL, PRICE] }

// The options of a case replace those of OPTIONS, so naming STATUS alone takes away the time. In
// the last case null means that the chart is allowed: without a split there is nothing to stack.
test.for<[question: Partial<DrillQuestion>, options: object, refused: string | null]>([
  [{ by: ['status'] }, { dimensions: [STATUS] }, 'This answer has no time to chart it over.'],
  [{ by: ['status'], show: ['gone'] }, {}, 'There is no Measure "gone" to chart.'],
  [{ by: ['status'] }, { stack: ['total', 'price'] }, 'Price (avg) does not add up, so it cannot be stacked.'],
  [
    { by: ['status'], show: ['price'] },
    {},
    'Price (avg) does not add up across Status, so it cannot be stacked. Group by time alone to chart it, or show a Measure that adds up.',
  ],
  [{ by: ['created:month'], show: ['price'] }, {}, null],
])('a chart of %j with %j is refused: %s', ([question, options, refused]) => {
  expect(chartPlan(ask(question), undefined, { ...OPTIONS, ...options }).refused).toBe(refused)
})

test('a chart first asks for its series and periods, then for their cells', () => {
  const question = ask({ by: ['status'], show: ['total'], window: '7d', where: [{ dim: 'owner', value: null }] })
  // Seven days back from the middle of a day touch eight calendar days, hence 8 periods.
  const plan = chartPlan(question, 2, OPTIONS)
  expect(plan).toMatchObject({ time: 'created:day', split: 'status', periodsHint: 8, seriesLimit: 2 })
  expect(plan.first.map(({ key, by, limit }) => [key, by, limit])).toEqual([
    ['series', ['status'], 2],
    ['periods', ['created:day'], 8],
  ])
  // The third group lies beyond the series limit of 2 and must not reach the cells. The null group
  // counts as a series like any other, and the limit of 16 is 2 series by 8 periods.
  const series = ['a', null, 'b'].map((value) => group('status', value, 1))
  expect(cellsQuestion(plan, question, series)).toMatchObject({
    by: ['created:day', 'status'],
    where: { owner: null, status: ['a', null] },
    limit: 16,
  })
  expect(cellsQuestion(plan, question, [])).toBeNull()
})

test.for([
  ['24h', 'created:day'],
  ['90d', 'created:day'],
  ['365d', 'created:week'],
  [null, 'created:month'],
] as const)('within %s, a chart goes by %s', ([window, time]) => {
  expect(chartPlan(ask({ show: ['total'], window }), undefined, OPTIONS).time).toBe(time)
})
