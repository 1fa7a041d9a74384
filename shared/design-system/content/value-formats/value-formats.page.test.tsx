/*
 * Checks that date texts of several forms come out alike in the page's engine while a display zone
 * is set. Texts with an offset or zone move to the display zone; local times and plain days must
 * stay as they read.
 */
import { formatDateTime, setDisplaySettings } from '@quendal/kit/format-time'
import { afterEach, expect, test } from 'vitest'
import { formatFieldValue } from '.'

afterEach(() => setDisplaySettings({ zone: null }))

// Engines differ in which texts they read as dates, and in the blank that they write before "PM".
test.for([
  '2025-03-05T20:00:00Z',
  '2025-03-05T20:00:00.123456+00:00',
  '2025-03-05 20:00:00+00',
  '2025-03-05 20:00 GMT',
])("the page's engine reads %s", (value) => {
  // New York is five hours behind UTC in early March, so 20:00 becomes 3:00 PM.
  setDisplaySettings({ zone: 'America/New_York' })
  expect([formatDateTime(value), formatFieldValue(value, null, 'datetime').text]).toEqual(
    Array(2).fill('Mar 5, 2025, 3:00 PM'),
  )
})

test.for(['2025-03-05 15:00', '3/5/2025 3:00 PM'])("the page's engine shows %s as it reads", (value) => {
  setDisplaySettings({ zone: 'Pacific/Honolulu' })
  expect(formatFieldValue(value, null, 'datetime').text).toBe('Mar 5, 2025, 3:00 PM')
})

test.for(['2025-03-05', '2025-3-5', '3/5/2025', 'March 5, 2025'])("the page's engine shows the day %s", (value) => {
  // Honolulu is ten hours behind UTC, so a day taken as midnight UTC would show as Mar 4.
  setDisplaySettings({ zone: 'Pacific/Honolulu' })
  expect(formatFieldValue(value, null, 'date').text).toBe('Mar 5, 2025')
})
