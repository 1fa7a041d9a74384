import { NO_VALUE } from '../no-value'
import { formatDateTime, kitDateText } from './date-text'
import { displayLocale, displayZoneOptions } from './display-settings'
import { parseInstantNonZero } from './instants'
import { countInWords, DAY, HOUR, largestUnit, MINUTE, MONTH, SECOND, type TimeUnit, WEEK, YEAR } from './units'

export interface RelativeTimeOptions {
  /** "3h ago", "3 hours ago", or the platform's wording in the display locale. */
  readonly style?: 'short' | 'long' | 'intl'
  /** False drops " ago" and "in ". */
  readonly suffix?: boolean
  readonly now?: number
  readonly fallback?: string
  /** Shows a text that is no instant as it is. */
  readonly fallbackToInput?: boolean
  /** The form for what is too far away: 3/5/2025; Mar 5, 2025, 3:00 PM; Mar 5, 2025; Mar 5, 25. */
  readonly absolute?: 'date' | 'datetime' | 'monthDay' | 'monthDayShortYear'
  /** The distance in milliseconds from which on the absolute form is shown. */
  readonly absoluteAfter?: number | null
  /** Counts an hour and more in calendar days, so that last night is "Yesterday". */
  readonly calendarDays?: boolean
  /** With `calendarDays`: the text for today and the future. */
  readonly todayLabel?: string
  /** With `calendarDays`: the text for less than a minute ago. */
  readonly nowLabel?: string
  readonly minUnit?: 'minute'
}

const RELATIVE_UNITS = [SECOND, MINUTE, HOUR, DAY, WEEK, MONTH, YEAR]
const JUST_NOW = 'just now'
const YESTERDAY = 'Yesterday'

export function formatRelativeTime(value: unknown, options: RelativeTimeOptions = {}): string {
  const { now = Date.now(), fallback = NO_VALUE } = options
  const absoluteAfter = options.absoluteAfter ?? -1
  const instant = parseInstantNonZero(value)
  if (!instant) return options.fallbackToInput && typeof value === 'string' ? value : fallback

  const elapsed = now - instant.getTime()
  if (absoluteAfter >= 0 && Math.abs(elapsed) >= absoluteAfter) return absoluteText(instant, now, options)
  if (options.style === 'intl') return platformText(-elapsed)
  const text = options.calendarDays
    ? calendarText(elapsed, calendarDaysBetween(instant, new Date(now)), options)
    : elapsedText(elapsed, options)
  return text ?? absoluteText(instant, now, options)
}

/** Nothing for a year and more. */
function elapsedText(elapsed: number, options: RelativeTimeOptions): string | undefined {
  const unit = largestUnit(RELATIVE_UNITS, Math.abs(elapsed))
  if (unit === YEAR) return undefined
  if (unit === SECOND && options.minUnit === 'minute') return nowText(options)
  // A little ahead is two clocks that disagree, not the future.
  if (unit === SECOND && elapsed < 0) return JUST_NOW
  const count = Math.max(1, Math.floor(Math.abs(elapsed) / unit.ms))
  return countText(elapsed < 0 ? -count : count, unit, options)
}

/** Nothing for a week and more. */
function calendarText(elapsed: number, days: number, options: RelativeTimeOptions): string | undefined {
  if (options.todayLabel && days <= 0) return options.todayLabel
  if (options.todayLabel && days === 1) return YESTERDAY
  if (elapsed < MINUTE.ms) return options.nowLabel ?? nowText(options)
  if (elapsed < HOUR.ms) return elapsedText(elapsed, options)
  if (days <= 0) return countText(Math.floor(elapsed / HOUR.ms), HOUR, options)
  if (days === 1) return YESTERDAY
  return days < 7 ? countText(days, DAY, options) : undefined
}

function nowText({ suffix }: RelativeTimeOptions): string {
  return suffix === false ? 'now' : JUST_NOW
}

function countText(unitsAgo: number, unit: TimeUnit, { style, suffix }: RelativeTimeOptions): string {
  const count = Math.abs(unitsAgo)
  const text = style === 'long' ? countInWords(count, unit) : `${count}${unit.suffix}`
  if (suffix === false) return text
  return unitsAgo < 0 ? `in ${text}` : `${text} ago`
}

function platformText(ahead: number): string {
  const unit = largestUnit(RELATIVE_UNITS, Math.abs(ahead))
  if (unit === SECOND) return JUST_NOW
  return new Intl.RelativeTimeFormat(displayLocale(), { numeric: 'auto' }).format(
    Math.trunc(ahead / unit.ms),
    unit.word,
  )
}

/** Rounded, since a day with a clock change is an hour short or long. */
function calendarDaysBetween(earlier: Date, later: Date): number {
  const midnight = (date: Date) => new Date(date).setHours(0, 0, 0, 0)
  return Math.round((midnight(later) - midnight(earlier)) / DAY.ms)
}

function absoluteText(instant: Date, now: number, options: RelativeTimeOptions): string {
  const form = options.absolute ?? (options.suffix === false ? 'date' : 'datetime')
  if (form === 'datetime') return formatDateTime(instant)
  const zone = displayZoneOptions(instant)
  if (form === 'date') return kitDateText(instant, 'date', displayLocale(), zone)
  const yearForm = form === 'monthDay' ? 'numeric' : '2-digit'
  const year = instant.getFullYear() === new Date(now).getFullYear() ? undefined : yearForm
  return kitDateText(instant, 'date', displayLocale(), { ...zone, month: 'short', day: 'numeric', year })
}
