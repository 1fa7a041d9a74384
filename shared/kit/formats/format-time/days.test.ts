/*
 * Pins how day strings are read, checked and placed in time zones. The zone cases pass fixed days
 * or instants, so their results do not depend on the computer's own zone or on the current time.
 */
import { expect, test } from 'vitest'
import { isIsoDay, isoDayOf, parseIsoDay, todayInZone, zonedDayStart } from '.'

test.for([
  ['2024-03-05', '2024-03-05'],
  ['2024-13-01', '2025-01-01'],
  ['0050-01-01', '0050-01-01'],
  ['2024-00-10', undefined],
  ['2024-03', undefined],
  ['', undefined],
] as const)('%j is read as the day %j', ([text, day]) => {
  // Reading and writing both use this computer's calendar, so the round trip holds in whatever
  // zone the tests run. Month 13 of 2024 rolls over into January 2025.
  const date = parseIsoDay(text)
  expect(date && isoDayOf(date)).toBe(day)
})

test('only days that exist, fully written, are day strings', () => {
  // The second text has the right form but parses as 1 March, so writing it back gives another
  // text.
  const texts = ['2024-02-29', '2023-02-29', '2024-2-9', '2024-02-09T00:00', '2024-12-31']
  expect(texts.filter(isIsoDay)).toEqual(['2024-02-29', '2024-12-31'])
})

test.for([
  ['Asia/Tokyo', '2024-03-11'],
  ['America/New_York', '2024-03-10'],
  ['Nowhere/Land', '2024-03-10'],
] as const)('late on 10 March 2024 in UTC it is, in %s, %s', ([zone, day]) => {
  // Months count from 0, so 2 is March. Tokyo is nine hours ahead and already at 08:30 on the
  // 11th.
  expect(todayInZone(zone, Date.UTC(2024, 2, 10, 23, 30))).toBe(day)
})

test.for([
  ['America/New_York', '2024-03-10', '2024-03-10T05:00:00.000Z'],
  ['America/New_York', '2024-07-01', '2024-07-01T04:00:00.000Z'],
  // Clocks go from 23:59 to 01:00.
  ['America/Santiago', '2024-09-08', '2024-09-08T04:00:00.000Z'],
  ['America/Havana', '2024-03-10', '2024-03-10T05:00:00.000Z'],
  // Midnight comes twice.
  ['America/Havana', '2024-11-03', '2024-11-03T04:00:00.000Z'],
  ['Nowhere/Land', '2024-03-10', '2024-03-10T00:00:00.000Z'],
] as const)('in %s, %s begins at %s', ([zone, day, instant]) => {
  expect(zonedDayStart(zone, day).toISOString()).toBe(instant)
})
