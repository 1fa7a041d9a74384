/*
 * Checks the words and sums behind the charts as plain functions, without a browser. Windows and
 * buckets are named first, then measures, groups and formats, and last the two ways of cutting
 * rows by two groups. The expected texts fix rules that the charts depend on, such as the order of
 * parts and stages, so a change there shows up here before it does in a drawing.
 */
import { expect, test } from 'vitest'
import { rowsOf } from './block'
import { groupLabel, stackedSeries, stagePivot, valueWords } from './groups'
import { measureFormatFromFields, measureFormatFromStore, measureLabel, totalOf } from './measures'
import { bucketLabel, bucketWindow, compareWindowLabel, shiftedBucketStart } from './windows'

/**
 * Makes a date an exact midnight in UTC. As the end of a window this leaves the day itself out,
 * while a bare date includes it.
 */
const T = 'T00:00:00+00:00'

// April 1 at midnight ends a window on March 31, but the bare date 2026-01-14 ends it on January
// 14. A whole month, quarter or year gets its name; dates that don't fill one are written out. A
// text that is no date comes back unchanged.
test.for([
  [`2026-03-01${T}`, `2026-04-01${T}`, 'month', 'March 2026'],
  [`2026-03-01${T}`, `2026-04-01${T}`, 'week', 'Mar 1 – Mar 31'],
  [`2026-04-01${T}`, `2026-07-01${T}`, 'quarter', 'Q2 2026'],
  [`2026-01-01${T}`, `2027-01-01${T}`, 'year', '2026'],
  ['2025-12-15', '2026-01-14', 'month', 'Dec 15 – Jan 14, 2026'],
  [`2026-03-04${T}`, `2026-03-05${T}`, 'day', 'Mar 4'],
  ['soon', '2026-03-05', 'day', 'soon – 2026-03-05'],
] as const)('%s to %s by %s is %s', ([from, to, period, label]) => {
  expect(compareWindowLabel({ from, to }, period)).toBe(label)
})

// March 4, 2026 is a Wednesday. With Monday as the first day its week begins on March 2; without a
// first day it begins on Sunday, March 1, and one week on is March 8. The time of day stays 09:30
// throughout.
test.for([
  ['week', 'monday', 0, '2026-03-02T09:30:00Z'],
  ['week', undefined, 1, '2026-03-08T09:30:00Z'],
  ['day', undefined, -4, '2026-02-28T09:30:00Z'],
  ['month', undefined, 10, '2027-01-01T09:30:00Z'],
  ['quarter', undefined, 1, '2026-04-01T09:30:00Z'],
  ['year', undefined, -1, '2025-01-01T09:30:00Z'],
] as const)('a %s that begins on %s, %d on: %s', ([grain, weekStart, offset, start]) => {
  expect(shiftedBucketStart('2026-03-04T09:30:00Z', grain, weekStart, offset)).toBe(start)
  // A start without a time gives no result, whatever the grain.
  expect(shiftedBucketStart('2026-03-04', grain, weekStart, offset)).toBeUndefined()
})

// A week is named by its first day alone, so it reads like a day. Its window ends at the midnight
// seven days later, which is the start of the next one.
test('a bucket has a name and its days', () => {
  expect(['day', 'week', 'month', 'quarter', 'year'].map((grain) => bucketLabel(`2026-05-04${T}`, grain))).toEqual([
    'May 4',
    'May 4',
    'May 2026',
    'Q2 2026',
    '2026',
  ])
  expect(bucketWindow(`2026-05-04${T}`, 'week')).toEqual({ from: `2026-05-04${T}`, to: `2026-05-11${T}` })
})

const labelOf = (key: string) => ({ amount: 'Amount', status: 'Status', asked: 'Did they ask?' })[key]

// The lower part of a ratio is worded by what stands above it: "all records" under a count,
// "count" under a sum. An unknown `op` gives no label, even when it is the name of an inherited
// member.
test('measures and groups have words', () => {
  const labels = [
    { op: 'count' },
    { op: 'sum', key: 'amount' },
    { op: 'ratio', of: { op: 'count', label: 'paid' }, per: { op: 'count' } },
    { op: 'ratio', of: { op: 'sum', key: 'amount' }, per: { op: 'count' } },
    { op: 'running_total', of: { op: 'sum', key: 'amount' } },
    { op: 'constructor' },
  ].map((measure) => measureLabel(measure, labelOf))
  expect(labels).toEqual([
    'Count',
    'Total amount',
    'Paid ÷ all records',
    'Total amount ÷ count',
    'Running total amount',
    undefined,
  ])
  // A label that is a question can't follow "No", so an empty answer to "Did they ask?" reads "Not
  // set". A key without a label reads "No value".
  const groups = [{ status: null }, { asked: '' }, { other: null }, { status: 'Open', asked: null }, { status: true }]
  expect(groups.map((group) => groupLabel(group, undefined, labelOf))).toEqual([
    'No status',
    'Not set',
    'No value',
    'Open · Not set',
    'Yes',
  ])
})

test('a measure is written as its field is', () => {
  const fields = [
    { id: '1', key: 'amount', type: 'range', format: 'currency', unit: 'EUR' },
    { id: '2', key: 'plain', type: 'range' },
    { id: '3', key: 'spent', type: 'range', format: 'duration' },
  ]
  // A duration is held in seconds: 5400 is an hour and a half, written 1:30. A ratio needs no
  // field to become a percentage.
  const money = measureFormatFromFields({ op: 'sum', key: 'amount' }, fields)
  expect([money?.full?.(1234.5), money?.compact?.(12_345)]).toEqual(['€1,234.50', '€12.3k'])
  expect(measureFormatFromFields({ op: 'sum', key: 'plain' }, fields)).toBeUndefined()
  expect(measureFormatFromFields({ op: 'avg', key: 'spent' }, fields)?.full?.(5400)).toBe('1:30')
  expect(measureFormatFromFields({ op: 'ratio' }, fields)?.full?.(0.125)).toBe('12.5%')
  // The average finds its unit through `of`, although the entry is keyed by the sum. Cents are
  // divided by 100, so 1250 is $12.50.
  const store = [{ key: 'sum_total_cents', unit: 'cents', currency: 'USD', of: 'total_cents' }]
  expect(measureFormatFromStore({ op: 'avg', key: 'total_cents' }, store)?.full?.(1250)).toBe('$12.50')
})

// Counts add up, 2 + 3 = 5, and the least and greatest carry over. Averages of two groups have no
// common one without their weights, but a single average can stand as it is.
test('only some measures have a total', () => {
  expect(['count', 'min', 'max', 'avg'].map((op) => totalOf({ op }, [2, 3]))).toEqual([5, 2, 3, undefined])
  expect(totalOf({ op: 'avg' }, [2])).toBe(2)
})

/**
 * Each triple is the first group, the second group and the measure. The values go through
 * `rowsOf`, so the tests start from the same shape as the charts.
 */
const rows = (...cells: [unknown, unknown, unknown][]) =>
  rowsOf({ rows: cells.map(([a, b, count]) => ({ groups: { a, b }, measures: { count }, row_count: 1 })) })

// The part without a value adds up to 5 and "p" to 1, so the former becomes `s0`. A measure that
// is no number counts as 0, and so does a pair for which no row exists.
test('stacks are cut by the second group, the largest part first', () => {
  const stacked = stackedSeries(
    rows(['x', 'p', 1], ['x', null, 5], ['y', 'p', 'no number']),
    ['a', 'b'],
    'count',
    (_, v) => `${v}!`,
  )
  expect(stacked.series.map(({ key, label }) => [key, label])).toEqual([
    ['s0', '—'],
    ['s1', 'p!'],
  ])
  expect(stacked.data).toEqual([
    { label: 'x!', values: { s0: 5, s1: 1 } },
    { label: 'y!', values: { s0: 0, s1: 0 } },
  ])
})

// Each call of `link` makes a new object, so links must be matched by their content: the two to
// "a" add up to 1 + 4 = 5, while "b" stays apart.
test('links to records are told apart', () => {
  const link = (id: string) => ({ token: 'client', id })
  const linked = rows([link('a'), 'x', 1], [link('b'), 'x', 2], [link('a'), 'x', 4])
  expect(stackedSeries(linked, ['a', 'b'], 'count', valueWords).data).toEqual([
    { label: 'a', values: { s0: 5 } },
    { label: 'b', values: { s0: 2 } },
  ])
})

// "New" and "Won" match the lower-case order given. "Lost" is not in it and follows them, and rows
// without a stage come last. The lines go by total, 9 before 8.
test('stages stand in their order, ways out last', () => {
  const pivot = stagePivot(
    rows(['Lost', 'web', 2], ['Won', 'web', 2], ['New', 'web', 4], ['New', 'fair', 8], [null, 'fair', 1]),
    ['a', 'b'],
    'count',
    ['new', 'won'],
    (_, value) => String(value),
  )
  expect(pivot.stages.map(({ label }) => label)).toEqual(['New', 'Won', 'Lost', 'Not set'])
  expect(pivot.lines).toEqual([
    { label: 'fair', cells: [8, 0, 0, 1], total: 9, reached: 0 },
    { label: 'web', cells: [4, 2, 2, 0], total: 8, reached: 2 },
  ])
  // Won is reached by 2 of 17 in all, and its place, 1, is `final`. With "Lost" as the only stage
  // there is no final one.
  expect([pivot.all.total, pivot.step, pivot.final]).toEqual([17, [undefined, 2 / 17, undefined, undefined], 1])
  expect(stagePivot(rows(['Lost', 'web', 2]), ['a', 'b'], 'count', [], String).final).toBeUndefined()
})
