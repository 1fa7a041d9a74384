import {
  DAY_MS,
  dateInZone,
  isValidZone,
  ownZone,
  startOfDate,
  zonedInstantText,
} from '@quendal/kit/format-time/wall-time'
import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord } from '@quendal/kit/unknown-value'

/** A stretch of days named from today, such as this week. */
export interface RelativeWindow {
  /** A window's name, or a day count such as "next_7_days", "last_7_days" or "past_7_days". */
  readonly relative: string
  /** The days of `next_days`, `last_days` and `past_days`. */
  readonly n?: number
  readonly tz?: string
}

export interface WindowOptions {
  readonly zone?: string | null
  readonly now?: number | Date
  /** 0 is Sunday. Monday by default. */
  readonly weekStart?: number
  /** Write the bounds as the instants at which their dates begin. */
  readonly instants?: boolean
}

/** `from` is inside the window, `to` is not. */
export interface WindowBounds {
  readonly from?: string
  readonly to: string
}

const MOST_DAYS = 3660
const DAY_COUNT = /^(next|last|past)_(\d+)_days$/

/** Each function returns the first date of a period, counted in steps from the present one. */
type Calendar = Record<'day' | 'week' | 'month' | 'quarter' | 'year', (steps: number) => number>
type Dates = readonly [from: number | undefined, to: number]
type WindowRule = (calendar: Calendar, days: number | undefined) => Dates | undefined

const whole =
  (period: keyof Calendar, steps: number): WindowRule =>
  (calendar) => [calendar[period](steps), calendar[period](steps + 1)]

const WINDOWS: Record<string, WindowRule> = {
  today: whole('day', 0),
  tomorrow: whole('day', 1),
  yesterday: whole('day', -1),
  this_week: whole('week', 0),
  next_week: whole('week', 1),
  last_week: whole('week', -1),
  this_month: whole('month', 0),
  next_month: whole('month', 1),
  last_month: whole('month', -1),
  this_quarter: whole('quarter', 0),
  next_quarter: whole('quarter', 1),
  last_quarter: whole('quarter', -1),
  this_year: whole('year', 0),
  last_year: whole('year', -1),
  year_to_date: ({ year, day }) => [year(0), day(1)],
  before_today: ({ day }) => [undefined, day(0)],
  next_days: ({ day }, days) => (days === undefined ? undefined : [day(0), day(days)]),
  past_days: ({ day }, days) => (days === undefined ? undefined : [day(-days), day(0)]),
  last_days: ({ day }, days) => (days ? [day(1 - days), day(1)] : undefined),
}

function calendarOf(today: number, weekStart: number): Calendar {
  const date = new Date(today)
  const [year, month] = [date.getUTCFullYear(), date.getUTCMonth()]
  const daysIntoWeek = (((date.getUTCDay() - weekStart) % 7) + 7) % 7
  return {
    day: (steps) => today + steps * DAY_MS,
    week: (steps) => today + (steps * 7 - daysIntoWeek) * DAY_MS,
    month: (steps) => Date.UTC(year, month + steps),
    quarter: (steps) => Date.UTC(year, month - (month % 3) + steps * 3),
    year: (steps) => Date.UTC(year + steps),
  }
}

export function isRelativeWindow(value: unknown): value is RelativeWindow {
  return isPlainRecord(value) && typeof value.relative === 'string'
}

function nameAndDaysOf({ relative, n }: RelativeWindow): readonly [string, number | undefined] {
  const [, direction, count] = DAY_COUNT.exec(relative) ?? []
  if (direction) return [`${direction}_days`, Math.min(Number(count), MOST_DAYS)]
  return [relative, n !== undefined && Number.isFinite(n) ? Math.min(Math.max(Math.trunc(n), 0), MOST_DAYS) : undefined]
}

/** The bounds of a relative window. Returns nothing when its name is unknown or its number of days is missing. */
export function relativeWindow(window: unknown, options: WindowOptions = {}): WindowBounds | undefined {
  if (!isRelativeWindow(window)) return undefined
  const { now = Date.now(), weekStart, instants } = options
  const zone = isValidZone(options.zone) ? options.zone : ownZone()
  const [name, days] = nameAndDaysOf(window)
  const firstWeekday = weekStart !== undefined && Number.isInteger(weekStart) ? weekStart : 1
  const dates = ownValue(WINDOWS, name)?.(calendarOf(dateInZone(zone, Number(now)), firstWeekday), days)
  if (!dates) return undefined
  const textOf = (date: number) =>
    instants ? zonedInstantText(zone, startOfDate(zone, date)) : new Date(date).toISOString().slice(0, 10)
  const [from, to] = dates
  return { ...(from !== undefined && { from: textOf(from) }), to: textOf(to) }
}
