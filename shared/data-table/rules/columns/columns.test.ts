/*
 * Checks how dates, times and marks are recognised from raw values and column names, with zones
 * fixed so that results don't hang on the computer's.
 */
import { setDisplaySettings } from '@quendal/kit/format-time'
import { afterEach, expect, test } from 'vitest'
import { rowFieldValueText } from './field-text'
import { columnMarker } from './markers'
import { momentReader } from './moments'

// The zone setting outlives a case, so it is put back.
afterEach(() => setDisplaySettings({ zone: null }))

// 1,709,290,800 seconds is 11:00 UTC, 6:00 in New York; the microseconds exceed the range below
// 1e14 and stay a number.
test.for<[key: string, value: unknown, text: string]>([
  ['day', '2024-03-01', '3/1/2024'],
  ['createdAt', 1_709_290_800, '3/1/2024, 6:00:00 AM'],
  ['created_at', 1_709_290_800_000, '3/1/2024, 6:00:00 AM'],
  ['price', 1_709_290_800, '1709290800'],
  ['created_at', 1_709_290_800_000_000, '1709290800000000'],
  ['note', '2024-03-01T11:00:00Z', '3/1/2024, 6:00:00 AM'],
  ['note', ' 2024 was good ', ' 2024 was good '],
  ['tags', ['a', 'b'], 'a, b'],
])('the field %s with %o reads "%s"', ([key, value, text]) => {
  setDisplaySettings({ zone: 'America/New_York' })
  expect(rowFieldValueText(key, value)).toBe(text)
})

test('a time without a zone is what the clocks of the zone show, also when they change', () => {
  const read = momentReader('Europe/Berlin')
  // Berlin's clocks skip from 2:00 to 3:00 on March 31. On October 27 they show 2:30 twice, and
  // the later one, at UTC+1, is 01:30Z.
  const times = ['2024-03-31', '2024-03-31T04:00', '2024-03-31T04:00Z', '2024-10-27T02:30', 'Item 1', '12', '']
  expect(times.map((text) => new Date(read(text) ?? Number.NaN).getTime())).toEqual(
    ['2024-03-30T23:00Z', '2024-03-31T02:00Z', '2024-03-31T04:00Z', '2024-10-27T01:30Z', '', '', ''].map(Date.parse),
  )
})

test('a column is a mark by its name, unless it is something else', () => {
  const columns = [
    { accessorKey: 'is_favorite' },
    { id: 'pinned', filter: 'boolean' as const },
    { id: 'favorite', format: { id: 'text' } },
    { id: 'pinned', cell: () => null },
    { id: 'constructor' },
  ]
  // The ids sit in a Map, so "constructor" finds no inherited member.
  expect(columns.map(columnMarker)).toEqual(['favorite', 'pinned', undefined, undefined, undefined])
})
