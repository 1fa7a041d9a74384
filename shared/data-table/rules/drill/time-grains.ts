// Rows are put into buckets of time by what the clocks of the drill's zone showed.

import type { CalendarParts } from '@quendal/kit/format-time/wall-clock'
import { DAY_MS } from '@quendal/kit/format-time/wall-time'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { TIME_GRAINS, type TimeGrain } from './question'

/** The grains of days and longer, for times without a clock. */
export const DATE_GRAINS: readonly TimeGrain[] = TIME_GRAINS.filter((grain) => grain !== 'hour')

export const isTimeGrain = (text: string): text is TimeGrain => (TIME_GRAINS as readonly string[]).includes(text)

type BucketParts = Pick<CalendarParts, 'year' | 'month' | 'day' | 'hour'>

const partsOfDate = (date: number): BucketParts => {
  const shown = new Date(date)
  return { year: shown.getUTCFullYear(), month: shown.getUTCMonth() + 1, day: shown.getUTCDate(), hour: 0 }
}

const daysIntoWeek = (date: number) => (new Date(date).getUTCDay() + 6) % 7

/** The first hour of the bucket in which that hour lies. Weeks start on Monday. */
function bucketStart({ year, month, day, hour }: BucketParts, grain: TimeGrain): BucketParts {
  switch (grain) {
    case 'hour':
      return { year, month, day, hour }
    case 'day':
      return { year, month, day, hour: 0 }
    case 'week': {
      const date = Date.UTC(year, month - 1, day)
      return partsOfDate(date - daysIntoWeek(date) * DAY_MS)
    }
    case 'month':
      return { year, month, day: 1, hour: 0 }
    case 'quarter':
      return { year, month: Math.floor((month - 1) / 3) * 3 + 1, day: 1, hour: 0 }
    case 'year':
      return { year, month: 1, day: 1, hour: 0 }
  }
}

const digits = (value: number, length = 2) => String(value).padStart(length, '0')
const dayText = ({ year, month, day }: BucketParts) => `${digits(year, 4)}-${digits(month)}-${digits(day)}`

/** The key of the bucket that holds a wall time: its first day, for hours with the hour. */
export function bucketKey(wallTime: number, grain: TimeGrain): string {
  const start = bucketStart({ ...partsOfDate(wallTime), hour: new Date(wallTime).getUTCHours() }, grain)
  return grain === 'hour' ? `${dayText(start)}T${digits(start.hour)}:00` : dayText(start)
}

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']
export const monthWord = (month: number): string => MONTHS[month - 1] ?? ''

const DAY_KEY = /^(\d{4})-(\d{2})-(\d{2})/
const HOUR_KEY = /^(\d{4})-(\d{2})-(\d{2})[T ](\d{2}):(\d{2})(:\d{2})?(.*)$/

/** "Mar 1, 2024". Nothing for a text that doesn't begin with a date. */
export function dayLabel(key: string): string | undefined {
  const [, year, month, day] = DAY_KEY.exec(key) ?? []
  const word = monthWord(Number(month))
  return word && `${word} ${Number(day)}, ${year}`
}

/** A bucket in words, by the digits of its key: no zone has a say in it any more. */
export function bucketLabel(key: string, grain: TimeGrain): string {
  const label = dayLabel(key)
  if (!label) return key
  const [year = '', month = ''] = key.split('-')
  switch (grain) {
    case 'hour':
      return `${label} ${key.slice(11, 16) || '00:00'}`
    case 'day':
      return label
    case 'week':
      return `Week of ${label}`
    case 'month':
      return `${monthWord(Number(month))} ${year}`
    case 'quarter':
      return `Q${Math.ceil(Number(month) / 3)} ${year}`
    case 'year':
      return year
  }
}

const MONTHS_OF_GRAIN = { month: 1, quarter: 3, year: 12 }

/** Where a bucket begins and where the next one does, both in the form of its key. */
export function bucketRange(key: string, grain: TimeGrain): { readonly from: string; readonly to: string } {
  if (grain === 'hour') {
    const [, year, month, day, hour, minute, seconds = '', rest = ''] = HOUR_KEY.exec(key) ?? []
    if (!year) return { from: key, to: key }
    const next = new Date(Date.UTC(Number(year), Number(month) - 1, Number(day), Number(hour) + 1, Number(minute)))
    return { from: key, to: `${next.toISOString().slice(0, 16)}${seconds}${rest}` }
  }
  const [year, month, day] = key.slice(0, 10).split('-').map(Number)
  const [y, m, d] = [year || 1970, month || 1, day || 1]
  const next =
    grain === 'day' || grain === 'week'
      ? Date.UTC(y, m - 1, d + (grain === 'day' ? 1 : 7))
      : Date.UTC(y, m - 1 + MONTHS_OF_GRAIN[grain], d)
  return { from: key, to: new Date(next).toISOString().slice(0, 10) + key.slice(10) }
}

/** By time; by text where either names none. */
export function compareBucketKeys(one: string, other: string): number {
  const [first, second] = [one, other].map((key) => Date.parse(key.replace(' ', 'T')))
  if (isFiniteNumber(first) && isFiniteNumber(second)) return first - second
  return one < other ? -1 : Number(one > other)
}

/** A year later on the calendar. February 29 has none, and becomes February 28. */
export function movedByYears(wallTime: number, years: number): number {
  const moved = new Date(wallTime)
  const month = moved.getUTCMonth()
  moved.setUTCFullYear(moved.getUTCFullYear() + years)
  return moved.getUTCMonth() === month ? moved.getTime() : moved.getTime() - DAY_MS
}
