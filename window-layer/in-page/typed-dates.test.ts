import { expect, test } from 'vitest'
import { inCalendarOfFields, withWholeYear } from './typed-dates'

test.for([
  ['2570-01-01', 'buddhist', '2027-01-01'],
  ['2567-02-29', 'buddhist', '2024-02-29'],
  ['2570-02-29', 'buddhist', undefined],
  ['2027-01-01', 'buddhist', '2027-01-01'],
  ['1405-10-11', 'persian', '2027-01-01'],
  ['1405-02-31', 'persian', '2026-05-21'],
  ['1403-12-30', 'persian', '2025-03-20'],
  ['1405-12-30', 'persian', undefined],
  ['1405-10-11', 'gregory', '1405-10-11'],
] as const)('%s by a %s calendar is %s in a date field', ([date, calendar, held]) => {
  expect(inCalendarOfFields(date, calendar)).toBe(held)
})

test.for([
  ['0027-01-05', 'gregory', '2027-01-05'],
  ['0037-01-05', 'gregory', '2037-01-05'],
  ['0038-01-05', 'gregory', '1938-01-05'],
  ['0070-01-05', 'buddhist', '0070-01-05'],
  ['1027-01-05', 'gregory', '1027-01-05'],
] as const)('in 2027, %s by a %s calendar becomes %s', ([date, calendar, whole]) => {
  expect(withWholeYear(date, 2027, calendar)).toBe(whole)
})
