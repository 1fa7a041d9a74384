/*
 * Pins the texts for times around a fixed `now`, 9:00 on 20 March 2025 by the local clock. The
 * rows cover elapsed units, calendar days and the platform's own wording, and the point where each
 * gives way to an absolute date or a fallback. The display locale is shared state, so it is reset
 * after every test.
 */
import { afterEach, expect, test } from 'vitest'
import { formatRelativeTime, type RelativeTimeOptions, setDisplaySettings } from '.'

/** A time on the local clock, since calendar days and absolute texts are local. */
const inMarch = (day: number, hour: number) => new Date(2025, 2, day, hour).getTime()
const now = inMarch(20, 9)
/**
 * Negative hours lie ahead: `hoursAgo(-48)` is two days from now.
 */
const hoursAgo = (hours: number) => now - hours * 3_600_000
const calendarDays = true

afterEach(() => setDisplaySettings({ locale: null }))

// Calendar rows count midnights, not hours. From 23:00 on 17 March it is 2 days and 10 hours, yet
// "3d ago". From 23:00 on 13 March it is under 7 full days, but 7 calendar days, so the absolute
// form appears.
test.for<[string, unknown, RelativeTimeOptions]>([
  ['30s ago', now - 30_000, {}],
  ['1s ago', now - 400, {}],
  ['just now', now + 20_000, { suffix: false }],
  ['in 1m', now + 90_000, {}],
  ['3 hours ago', hoursAgo(3), { style: 'long' }],
  ['1 hour ago', hoursAgo(1), { style: 'long' }],
  ['4w ago', hoursAgo(29 * 24), {}],
  ['1mo ago', hoursAgo(45 * 24), {}],
  ['2h', hoursAgo(2), { suffix: false }],
  ['just now', now - 30_000, { minUnit: 'minute' }],
  ['now', now - 30_000, { minUnit: 'minute', suffix: false }],
  ['Mar 5, 2024, 3:00 PM', new Date(2024, 2, 5, 15), {}],
  ['3/5/2024', new Date(2024, 2, 5, 15), { suffix: false }],
  ['Mar 5', inMarch(5, 15), { absoluteAfter: 0, absolute: 'monthDay' }],
  ['2h ago', hoursAgo(2), { absoluteAfter: null }],
  ['Mar 5, 2024', new Date(2024, 2, 5), { absolute: 'monthDay' }],
  ['Mar 5, 24', new Date(2024, 2, 5), { absolute: 'monthDayShortYear' }],
  ['Yesterday', inMarch(19, 23), { calendarDays }],
  ['8h ago', inMarch(20, 1), { calendarDays }],
  ['30m ago', hoursAgo(0.5), { calendarDays }],
  ['Now', hoursAgo(-48), { calendarDays, nowLabel: 'Now' }],
  ['Today', inMarch(20, 1), { calendarDays, todayLabel: 'Today' }],
  ['Today', hoursAgo(-48), { calendarDays, todayLabel: 'Today' }],
  ['3d ago', inMarch(17, 23), { calendarDays }],
  ['Mar 13, 2025, 11:00 PM', inMarch(13, 23), { calendarDays }],
  ['yesterday', hoursAgo(36), { style: 'intl' }],
  ['in 3 days', hoursAgo(-72), { style: 'intl' }],
  ['last year', hoursAgo(400 * 24), { style: 'intl' }],
  ['just now', now - 59_000, { style: 'intl' }],
  ['—', 0, { fallbackToInput: true }],
  ['—', 'not a date', {}],
  ['not a date', 'not a date', { fallbackToInput: true }],
])('%s for %j %j', ([text, value, options]) => {
  // The number 0 gives the dash even with `fallbackToInput`, since that option returns texts
  // alone.
  expect(formatRelativeTime(value, { now, ...options })).toBe(text)
})

test("the platform's wording follows the display locale", () => {
  setDisplaySettings({ locale: 'de-DE' })
  // 36 hours back are -1.5 days, cut to -1, which the platform words as "yesterday" in the chosen
  // language.
  expect(formatRelativeTime(hoursAgo(36), { now, style: 'intl' })).toBe('gestern')
})
