/*
 * Pins how a wall time becomes the key of its bucket, and how that key alone then gives the label,
 * the end and the order.
 */
import { expect, test } from 'vitest'
import type { TimeGrain } from './question'
import { bucketKey, bucketLabel, bucketRange, compareBucketKeys } from './time-grains'

test.for<[grain: TimeGrain, key: string, label: string]>([
  ['hour', '2024-11-17T21:00', 'Nov 17, 2024 21:00'],
  ['day', '2024-11-17', 'Nov 17, 2024'],
  // A Sunday belongs to the Monday before.
  ['week', '2024-11-11', 'Week of Nov 11, 2024'],
  ['month', '2024-11-01', 'Nov 2024'],
  ['quarter', '2024-10-01', 'Q4 2024'],
  ['year', '2024-01-01', '2024'],
])('by %s, a Sunday evening lies in %s', ([grain, key, label]) => {
  expect(bucketKey(Date.parse('2024-11-17T21:45Z'), grain)).toBe(key)
  expect(bucketLabel(key, grain)).toBe(label)
})

// "2024-03" has no day, so even this text is returned as it stands.
test('what begins with no date is its own label', () => {
  expect(['2024-03', 'soon', ''].map((key) => bucketLabel(key, 'month'))).toEqual(['2024-03', 'soon', ''])
})

// The end keeps the form of its key: an offset such as +02:00 is carried over while the hour
// before it moves on.
test.for<[key: string, grain: TimeGrain, to: string]>([
  ['2024-12-31T23:00', 'hour', '2025-01-01T00:00'],
  ['2024-03-04T10:00:00+02:00', 'hour', '2024-03-04T11:00:00+02:00'],
  ['2024-02-29', 'day', '2024-03-01'],
  ['2024-12-30', 'week', '2025-01-06'],
  ['2024-12-01', 'month', '2025-01-01'],
  ['2024-11-01', 'quarter', '2025-02-01'],
  ['2024-01-01', 'year', '2025-01-01'],
])('%s by %s ends at %s', ([key, grain, to]) => {
  expect(bucketRange(key, grain)).toEqual({ from: key, to })
})

test('keys of buckets are ordered by time, others by their text', () => {
  // Listed from latest to earliest. Compared as text, the blank in the first key would sort before
  // the "T" of the second and put 10:00 ahead of 09:00.
  const keys = ['2024-03-04 10:00', '2024-03-04T09:00', '2023-12-31']
  expect([...keys].sort(compareBucketKeys)).toEqual([...keys].reverse())
  expect(['b', '2024-01-01', 'a'].sort(compareBucketKeys)).toEqual(['2024-01-01', 'a', 'b'])
})
