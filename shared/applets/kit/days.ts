// Days for the code of applets.
import {
  dayWrittenAsMidnight,
  displayLocale,
  displayTimeZone,
  isIsoDay,
  isoDayOf,
  kitDateText,
  parseInstant,
  parseIsoDay,
  todayInZone,
} from '@quendal/kit/format-time'

/** The day of a value as calendars here show it, such as "2026-03-05"; null for what names no day. */
export function calendarDay(value: unknown): string | null {
  const text = dayWrittenAsMidnight(value) ?? value
  if (typeof text === 'string' && isIsoDay(text.trim())) return text.trim()
  const moment = parseInstant(value)
  if (!moment) return null
  const zone = displayTimeZone()
  return zone ? todayInZone(zone, moment) : isoDayOf(moment)
}

const SHORT_DAY: Intl.DateTimeFormatOptions = { year: 'numeric', month: 'short', day: 'numeric' }

/** The day of a value in words; the empty text for what names no day. */
export function formatDay(value: unknown, options: Intl.DateTimeFormatOptions = SHORT_DAY): string {
  const day = parseIsoDay(calendarDay(value) ?? '')
  return day ? kitDateText(day, 'date', displayLocale(), options) : ''
}
