/*
 * Holds down what counts as a number, which values count as the same, and what summaries and
 * metrics make of mixed columns. The tables build on each other: the later sums and averages rely
 * on the readings in the first one.
 */
import type { ColumnMetric } from '@quendal/data-table/rules/columns/column'
import { cellNumber } from '@quendal/data-table/rules/values/cell-number'
import { groupValueKey } from '@quendal/data-table/rules/values/value-key'
import { expect, test, vi } from 'vitest'
import { columnMetric } from './column-metric'
import { type SummaryKind, summarizeColumn } from './summarize-column'

// A comma only groups digits, in twos as well as threes, so "3,5" is no number rather than 35 or
// 3.5. Signs of currency and percent are dropped: "50 %" is 50, not 0.5.
test.for<[unknown, number | null]>([
  [true, 1],
  [12n, 12],
  [Number.NaN, null],
  ['$1,200.50', 1200.5],
  ['−5', -5],
  ['-5 €', -5],
  ['50 %', 50],
  ['3,5', null],
  ['1.234,56', null],
  ['1,20,000', 120_000],
  ['12 items', null],
  ['-', null],
  ['', null],
  [{}, null],
])('%s counts as %s', ([value, number]) => expect(cellNumber(value)).toBe(number))

test('values of different types never share a key', () => {
  // An object that contains itself would send a plain walk through its content round without end.
  const holdsItself: Record<string, unknown> = {}
  holdsItself.self = holdsItself
  const values = [
    '1',
    1,
    1n,
    true,
    'true',
    Symbol('1'),
    new Date(0),
    new Date(Number.NaN),
    {},
    { a: 1 },
    [1],
    () => 1,
    () => 1,
    holdsItself,
  ]
  const keys = values.map(groupValueKey)
  expect(new Set(keys).size).toBe(values.length)
  // Asked again, the same values give the same keys, also the two functions that look alike but
  // are told apart.
  expect(values.map(groupValueKey)).toEqual(keys)
  expect(groupValueKey({ b: 1, a: 2 })).toBe(groupValueKey({ a: 2, b: 1 }))
  // The different ways of being empty share one key.
  expect(new Set([null, undefined, ' ', '—', []].map(groupValueKey)).size).toBe(1)
})

/**
 * Seven cells, of which null alone is empty. "n/a" is filled but no number, and "1" and 1 are two
 * different values, which makes six unique ones.
 */
const MIXED = [2, '4', true, 'n/a', null, '1', 1]

// True counts as 1 in the average: 2, 4 and 1 over three numbers, with "n/a" left out.
test.for<[SummaryKind, readonly unknown[], number | null, string]>([
  ['average', [2, '4', true, 'n/a'], 7 / 3, 'Average 2.333'],
  ['sum', ['n/a'], null, 'Sum —'],
  ['count', MIXED, 7, 'Rows 7'],
  ['filled', MIXED, 6, 'Filled 6'],
  ['empty', MIXED, 1, 'Empty 1'],
  ['unique', MIXED, 6, 'Unique 6'],
  ['checked', [true, 1, false], 1, 'Checked 1'],
  ['unchecked', [true, 0, false], 1, 'Unchecked 1'],
  ['percentFilled', [1, null], 50, 'Filled 50%'],
  ['percentFilled', [], null, 'Filled —'],
  ['min', MIXED, 1, 'Least 1'],
])('%s of %j', ([kind, rows, value, label]) => {
  expect(summarizeColumn(rows, { spec: { kind }, readCell: (cell) => cell })).toEqual({ kind, value, label })
})

test('half a million numbers have a greatest one', () => {
  const rows = Array.from({ length: 500_000 }, (_, at) => at)
  expect(summarizeColumn(rows, { spec: { kind: 'max' }, readCell: (cell) => cell }).value).toBe(499_999)
})

interface Job {
  readonly done: boolean
  readonly hours?: number | string
}
/**
 * Hours as a number, as text, lacking, and as text that is no number.
 */
const JOBS: Job[] = [
  { done: true, hours: 2 },
  { done: false, hours: '4' },
  { done: true },
  { done: true, hours: 'n/a' },
]
const isDone = ({ done }: Job) => done

// A plain count takes cells that aren't empty, "n/a" among them: 3. With both conditions, "where"
// wins and finds the one open job. The greatest ignores "countWhere": with it, the answer would be
// 2 instead of 4.
test.for<[ColumnMetric<Job>, number | null]>([
  [{ op: 'count' }, 3],
  [{ op: 'count', countWhere: isDone }, 3],
  [{ op: 'count', where: ({ done }) => !done, countWhere: isDone }, 1],
  [{ op: 'sum' }, 6],
  [{ op: 'avg', where: isDone }, 2],
  [{ op: 'max', countWhere: isDone }, 4],
])('metric %j', ([metric, value]) => {
  expect(columnMetric(metric, { accessorKey: 'hours' }, JOBS).value).toBe(value)
})

test('a metric without a number has no tone', () => {
  const tone = vi.fn(() => 'danger')
  // The result does have a tone, but it is undefined, which toEqual treats as absent.
  expect(columnMetric({ op: 'avg', tone }, { accessorKey: 'hours' }, [{ done: true }])).toEqual({ value: null })
  expect(tone).not.toHaveBeenCalled()
})
