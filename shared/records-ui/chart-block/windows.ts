// Days, weeks and longer spans in words. All dates are read as they are written, whatever the time zone.
import type { DateWindow } from './block'

const MONTHS = 'January February March April May June July August September October November December'.split(' ')
const WEEK_DAYS = 'sunday monday tuesday wednesday thursday friday saturday'.split(' ')
const DAY_MS = 86_400_000
const DAY = /^(\d{4})-(\d{2})-(\d{2})/
const MOMENT = /^(\d{4}-\d{2}-\d{2})(T\d{2}:\d{2}:\d{2}.*)$/

const GRAINS = ['day', 'week', 'month', 'quarter', 'year']

const dayOf = (text: string): Date | undefined => {
  const [day] = DAY.exec(text) ?? []
  const date = day ? new Date(`${day}T00:00:00Z`) : undefined
  return date && !Number.isNaN(date.getTime()) ? date : undefined
}
const moved = (date: Date, days: number) => new Date(date.getTime() + days * DAY_MS)
const isMidnight = (text: string) => text.includes('T00:00:00')
const monthName = (date: Date) => MONTHS[date.getUTCMonth()] ?? ''
const dayWords = (date: Date) => `${monthName(date).slice(0, 3)} ${date.getUTCDate()}`
const quarterOf = (date: Date) => Math.floor(date.getUTCMonth() / 3) + 1

/** How many months a calendar period has; nothing for weeks, days and free windows. */
const MONTHS_OF = new Map([
  ['month', 1],
  ['quarter', 3],
  ['year', 12],
])

/** A whole calendar period by its name; nothing when the days are not one. */
function periodWords(start: Date, end: Date, period = ''): string | undefined {
  const months = MONTHS_OF.get(period)
  const isWhole = months && start.getUTCDate() === 1 && end.getUTCDate() === 1 && start.getUTCMonth() % months === 0
  if (!isWhole) return undefined
  const year = start.getUTCFullYear()
  if (period === 'month') return `${monthName(start)} ${year}`
  return period === 'quarter' ? `Q${quarterOf(start)} ${year}` : String(year)
}

export function compareWindowLabel({ from, to }: DateWindow, period?: string): string {
  const [start, end] = [dayOf(from), dayOf(to)]
  if (!start || !end) return `${from} – ${to}`
  const whole = isMidnight(to) ? periodWords(start, end, period) : undefined
  if (whole) return whole
  const last = isMidnight(to) ? moved(end, -1) : end
  if (last.getTime() <= start.getTime()) return dayWords(start)
  const year = last.getUTCFullYear()
  return `${dayWords(start)} – ${dayWords(last)}${year === start.getUTCFullYear() ? '' : `, ${year}`}`
}

/** The start of the bucket that is so many buckets after the one of the given moment. */
export function shiftedBucketStart(
  moment: string,
  grain: string,
  weekStart: string | undefined,
  offset: number,
): string | undefined {
  const [, day = '', time] = MOMENT.exec(moment) ?? []
  const date = dayOf(day)
  if (!date || time === undefined) return undefined
  const [year, month] = [date.getUTCFullYear(), date.getUTCMonth()]
  const firstOf = (shiftedMonth: number) => new Date(Date.UTC(year, shiftedMonth, 1))
  const shifted = () => {
    switch (grain) {
      case 'day':
        return moved(date, offset)
      case 'week': {
        const first = Math.max(0, WEEK_DAYS.indexOf((weekStart ?? '').toLowerCase()))
        return moved(date, 7 * offset - ((date.getUTCDay() - first + 7) % 7))
      }
      case 'month':
        return firstOf(month + offset)
      case 'quarter':
        return firstOf(month - (month % 3) + 3 * offset)
      default:
        return firstOf(12 * offset)
    }
  }
  return `${shifted().toISOString().slice(0, 10)}${time}`
}

export const isGrain = (grain: unknown): grain is string => GRAINS.includes(String(grain))

/** What a point of a time axis is called. */
export function bucketLabel(start: string, grain: string): string {
  const date = dayOf(start)
  if (!date) return start
  const year = date.getUTCFullYear()
  if (grain === 'month') return `${monthName(date).slice(0, 3)} ${year}`
  if (grain === 'quarter') return `Q${quarterOf(date)} ${year}`
  return grain === 'year' ? String(year) : dayWords(date)
}

/** The days that a bucket covers, for a filter. */
export function bucketWindow(start: string, grain: string): DateWindow | undefined {
  const moment = MOMENT.test(start) ? start : `${start.slice(0, 10)}T00:00:00`
  const first = dayOf(start)
  if (!first) return undefined
  const next =
    grain === 'week'
      ? moved(first, 7).toISOString().slice(0, 10) + moment.slice(10)
      : shiftedBucketStart(moment, grain, undefined, 1)
  return next ? { from: moment, to: next } : undefined
}
