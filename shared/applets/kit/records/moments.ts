// A moment is stored in UTC, and typed as a clock on the wall shows it.
import { parseInstant } from '@quendal/kit/format-time/instants'
import { momentOfWallTime } from '@quendal/kit/format-time/wall-clock'
import { wallTimeOf } from '@quendal/kit/format-time/wall-time'
import { calendarDay } from '../days'

const MINUTE_LENGTH = 16
const DAY_ONLY = /^\d{4}-\d{2}-\d{2}$/

const isDay = (value: unknown): value is string => typeof value === 'string' && DAY_ONLY.test(value)

/** As a date field shows it by the clocks of that zone, such as "2026-03-05T14:30". */
export function shownMoment(value: unknown, zone: string): string | null {
  const moment = isDay(value) ? null : parseInstant(value)
  if (!moment) return calendarDay(value)
  return new Date(wallTimeOf(zone, moment.getTime())).toISOString().slice(0, MINUTE_LENGTH)
}

/** A day without a time stays a day. */
export function storedMoment(shown: string | null, zone: string): string | null {
  if (!shown || isDay(shown)) return shown
  return momentOfWallTime(Date.parse(`${shown}Z`), zone).instant.toISOString()
}
