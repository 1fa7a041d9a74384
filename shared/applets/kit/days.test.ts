import { setDisplaySettings } from '@quendal/kit/format-time'
import { beforeAll, expect, test, vi } from 'vitest'
import { calendarDay, formatDay } from './days'

beforeAll(() => {
  vi.stubEnv('TZ', 'America/New_York')
  setDisplaySettings({ locale: 'en-US' })
})

test.for([
  ['2026-03-05', '2026-03-05', 'Mar 5, 2026'],
  ['2026-03-05T00:00:00Z', '2026-03-05', 'Mar 5, 2026'],
  ['2026-03-05T02:30:00Z', '2026-03-04', 'Mar 4, 2026'],
  ['soon', null, ''],
  [null, null, ''],
] as const)('the day of %j', ([value, day, text]) => {
  expect([calendarDay(value), formatDay(value)]).toEqual([day, text])
})
