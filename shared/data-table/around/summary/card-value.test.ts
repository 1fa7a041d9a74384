/*
 * Checks summaryCardValue against a table of cases, covering the ways a card ends up pending,
 * known or unavailable. Each row gives a metric, the box's source, the card's rows and the
 * expected outcome, which the one test body folds into a short string to compare.
 */
import type { SummaryMetric, SummarySettings } from '@quendal/data-table/model/settings/summary-settings'
import { expect, test } from 'vitest'
import { type CardRows, summaryCardValue } from './card-value'

type Numbers = SummaryMetric<number>
/**
 * Writes both the row count and the flag, so 'known 1 true' proves that a filtered card gets the
 * narrowed rows and is told so, although the context itself says false.
 */
const COUNT: Numbers = { id: 'count', label: 'Count', value: ({ rows, isFiltered }) => `${rows.length} ${isFiltered}` }
const FILTER = { columnId: 'size', value: { kind: 'text', value: '1' } } as const
const ROWS: CardRows<number> = {
  context: { rows: [1, 2, 3], isFiltered: false, coverage: 'all' },
  rowsForFilter: () => [1],
  canReadRows: true,
  failed: false,
}
/**
 * With failed still false this means rows on their way; a case adds failed: true to turn pending
 * into unavailable.
 */
const UNREAD = { ...ROWS, canReadRows: false }

test.for<[string, Numbers, SummarySettings<number>['source'], CardRows<number>, string]>([
  ['the rows', COUNT, undefined, ROWS, 'known 3 false'],
  ['the rows that its filter would leave', { ...COUNT, filter: FILTER }, undefined, ROWS, 'known 1 true'],
  [
    'no rows for its filter',
    { ...COUNT, filter: FILTER },
    undefined,
    { ...ROWS, rowsForFilter: undefined },
    'unavailable',
  ],
  ['a value that fails', { ...COUNT, value: () => JSON.parse('{') }, undefined, ROWS, 'unavailable'],
  ['rows on their way', COUNT, undefined, UNREAD, 'pending'],
  ['rows that failed', COUNT, undefined, { ...UNREAD, failed: true }, 'unavailable'],
  ['a source that counts', COUNT, { isLoading: true }, ROWS, 'pending'],
  ['a source that failed', COUNT, { error: 'x', metrics: { count: 7 } }, ROWS, 'unavailable'],
  ['a source', COUNT, { metrics: { count: 7 } }, ROWS, 'known 7'],
  ['a source that does not know it', { ...COUNT, id: 'constructor' }, { metrics: {} }, ROWS, 'unavailable'],
  ['its own source, whatever the rows do', { ...COUNT, source: { value: 0 } }, { isLoading: true }, UNREAD, 'known 0'],
])('a card of %s', ([, metric, source, rows, expected]) => {
  const value = summaryCardValue(metric, source, rows)
  expect(value.at === 'known' ? `known ${value.value}` : value.at).toBe(expected)
})
