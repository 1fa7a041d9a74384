import { expect, test } from 'vitest'
import { dayByKey, dayMonthsLater } from './calendar-moves'
import { isAllowedTime, partsOf, snappedTime, timeSlots } from './values'

test.for([
  ['2024-03-05', 'date', '2024-03-05', ''],
  ['2024-03-05T09:30', 'date', '2024-03-05', ''],
  ['2024-03-05T09:30:00Z', 'time', '', '09:30'],
  ['09:30', 'time', '', '09:30'],
  ['09:30', 'datetime', '', '09:30'],
  ['2024-03-05', 'datetime', '2024-03-05', ''],
  ['2024-02-30T25:00', 'datetime', '', ''],
  ['soon', 'datetime', '', ''],
  [null, 'date', '', ''],
] as const)('%s in the mode %s is "%s" and "%s"', ([value, mode, day, time]) => {
  expect(partsOf(value, mode)).toEqual({ day, time })
})

test.for([
  ['09:07', 15, '09:00'],
  ['09:08', 15, '09:15'],
  ['09:55', 15, '10:00'],
  ['23:58', 15, '23:45'],
  ['09:58', 45, '10:00'],
  ['23:40', 60, '23:00'],
  ['09:07', 0, '09:07'],
  ['09:07', Number.NaN, '09:07'],
  ['09:07', undefined, '09:07'],
] as const)('%s in steps of %s minutes is %s', ([time, step, snapped]) => {
  expect(snappedTime(time, step)).toBe(snapped)
})

test('the time list keeps to the step and the hours; an unusable limit is none', () => {
  expect(timeSlots({ minuteStep: 30, minTime: '09:10', maxTime: '10:30' })).toEqual(['09:30', '10:00', '10:30'])
  expect(timeSlots({ minuteStep: -1, minTime: 'early' })).toHaveLength(96)
  expect(isAllowedTime('10:31', { maxTime: '10:30' })).toBe(false)
})

test.for([
  ['2024-03-31', 'PageUp', false, '2024-02-29'],
  ['2024-02-29', 'PageDown', true, '2025-02-28'],
  ['2024-03-06', 'Home', false, '2024-03-04'],
  ['2024-03-10', 'End', false, '2024-03-10'],
  ['2024-03-01', 'ArrowLeft', false, '2024-02-29'],
  ['2024-03-01', 'ArrowDown', false, '2024-03-08'],
  ['2024-03-01', 'a', false, undefined],
  ['2024-03-01', 'constructor', false, undefined],
] as const)('from %s, %s (Shift: %s) leads to %s in weeks from Monday', ([day, key, shiftKey, next]) => {
  expect(dayByKey(day, { key, shiftKey }, 1)).toBe(next)
})

test('a month later keeps to the month', () => {
  expect(dayMonthsLater('2024-01-31', 1)).toBe('2024-02-29')
})
