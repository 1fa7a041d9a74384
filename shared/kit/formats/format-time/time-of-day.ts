import { fixedOffsetZone, valueDateText } from './date-text'
import { displayLocale, displayZoneOptions } from './display-settings'
import { toDate, wallClockInUtc } from './instants'

export interface TimeOfDay {
  readonly h: number
  readonly m: number
  readonly s: number
}

const CLOCK_TEXT = /^(\d{1,2})(?::(\d{2}))?(?::(\d{2}))?(?: *([ap])\.?m\.?)?$/i
const DATE_TIME_TEXT = /\d{4}-\d{2}-\d{2}T/

/** The time in a text like "7", "14:30" or "2:30 p.m.", or the local time of a date. */
export function readTimeOfDay(value: unknown): TimeOfDay | null {
  const clock = typeof value === 'string' ? CLOCK_TEXT.exec(value.trim()) : null
  if (clock) return clockTime(clock)
  const wallClock = isDateTimeText(value) ? wallClockInUtc(value) : null
  if (wallClock) return { h: wallClock.getUTCHours(), m: wallClock.getUTCMinutes(), s: wallClock.getUTCSeconds() }
  const moment = momentOf(value)
  return moment && { h: moment.getHours(), m: moment.getMinutes(), s: moment.getSeconds() }
}

/** The value format of a time of day. */
export const timeOfDayFormat = {
  label: 'Time',
  format(value: unknown, options: { readonly timeSeconds?: unknown } = {}): string | null {
    const second = options.timeSeconds ? '2-digit' : undefined
    const timeText = (date: Date, timeZone: string | undefined) =>
      valueDateText(date, 'time', displayLocale(), { hour: 'numeric', minute: '2-digit', second, timeZone })

    const moment = momentOf(value)
    if (moment) return timeText(moment, displayZoneOptions(moment).timeZone ?? fixedOffsetZone(moment))
    const time = readTimeOfDay(value)
    // Made and shown in UTC, so that no zone shifts what a clock on the wall says.
    return time && timeText(new Date(Date.UTC(2000, 0, 1, time.h, time.m, time.s)), 'UTC')
  },
}

/** The instant that a date, or a text with a zone, stands for. */
function momentOf(value: unknown): Date | null {
  if (value instanceof Date) return toDate(value)
  return isDateTimeText(value) && !wallClockInUtc(value) ? toDate(value.trim()) : null
}

function isDateTimeText(value: unknown): value is string {
  return typeof value === 'string' && DATE_TIME_TEXT.test(value)
}

function clockTime([, hours, minutes = '0', seconds = '0', half]: RegExpExecArray): TimeOfDay | null {
  const hour = Number(hours)
  if (half && (hour < 1 || hour > 12)) return null
  const h = half ? (hour % 12) + (half.toLowerCase() === 'p' ? 12 : 0) : hour
  const [m, s] = [Number(minutes), Number(seconds)]
  return h > 23 || m > 59 || s > 59 ? null : { h, m, s }
}
