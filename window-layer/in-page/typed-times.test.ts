import { expect, test } from 'vitest'
import { dateAndRest } from './typed-dates'
import { timeOf } from './typed-times'

const [AMERICAN, EUROPEAN, YEAR_FIRST] = ['month day year', 'day month year', 'year month day'].map((order) =>
  order.split(' '),
)

test.for([
  ['11/30/2026 2:30 PM', AMERICAN, '2026-11-30 14:30'],
  ['11/30/2026, 12:05 a.m.', AMERICAN, '2026-11-30 00:05'],
  ['11/30/2026 2:30:15 PM', AMERICAN, '2026-11-30 14:30:15'],
  ['05/11/26 at 9 am', AMERICAN, '2026-05-11 09:00'],
  ['30/11/2026 14:30', AMERICAN, '2026-11-30 14:30'],
  ['05/11/2026 2.30pm', EUROPEAN, '2026-11-05 14:30'],
  ['5.11.2026 um 14.30 Uhr', EUROPEAN, '2026-11-05 14:30'],
  ['051120261430', EUROPEAN, '2026-11-05 14:30'],
  ['2026-11-05T14:30', EUROPEAN, '2026-11-05 14:30'],
  ['2026-11-05 kl. 9.05', YEAR_FIRST, '2026-11-05 09:05'],
  ['2026/11/5 14:30', YEAR_FIRST, '2026-11-05 14:30'],
  ['2026/11/5 24:30', YEAR_FIRST, '2026-11-05 undefined'],
  // Either may be the month.
  ['05/11/2026 14:30', YEAR_FIRST, undefined],
  ['11/31/2026 14:30', AMERICAN, undefined],
  ['10:11:12 PM', AMERICAN, undefined],
] as const)('"%s" in the order %s', ([typed, order, moment]) => {
  const [date, rest = ''] = dateAndRest(typed, order) ?? []
  expect(date && `${date} ${timeOf(rest)?.time}`).toBe(moment)
})
