import { nullIfThrown } from '../../values/null-if-thrown'
import { NO_VALUE } from '../no-value'
import { displayLocale, displayZoneOptions } from './display-settings'
import { cachedDateFormat, DEFAULT_LOCALE, isValidTimeZone, valueDateFormat } from './formatters'
import { parseInstant, parseInstantNonZero } from './instants'
import { twoDigits } from './units'

type Options = Intl.DateTimeFormatOptions

type DateTextKind = 'datetime' | 'date' | 'time'

export const DEFAULT_DATE_TIME: Readonly<Options> = {
  year: 'numeric',
  month: 'short',
  day: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
}

const INVALID_DATE = 'Invalid Date'

const DATE_FIELDS = ['weekday', 'year', 'month', 'day', 'dateStyle', 'timeStyle'] as const
const TIME_FIELDS = [
  'dayPeriod',
  'hour',
  'minute',
  'second',
  'fractionalSecondDigits',
  'dateStyle',
  'timeStyle',
] as const
const NUMERIC_DATE: Options = { year: 'numeric', month: 'numeric', day: 'numeric' }
const NUMERIC_TIME: Options = { hour: 'numeric', minute: 'numeric', second: 'numeric' }

const PLATFORM_TEXTS = { datetime: 'toLocaleString', date: 'toLocaleDateString', time: 'toLocaleTimeString' } as const

/** An instant in the display zone and locale. `options` replace the default ones whole. */
export function formatDateTime(value: unknown, options: Options = DEFAULT_DATE_TIME, fallback = NO_VALUE): string {
  const instant = parseInstantNonZero(value)
  if (!instant) return fallback
  const text = kitDateText(instant, 'datetime', displayLocale(), { ...displayZoneOptions(instant), ...options })
  return text === INVALID_DATE ? fallback : text
}

/** "Mar 5", with the year unless it is this one. It follows no display setting, so that every paint agrees. */
export function shortUtcDate(value: unknown, fallback = NO_VALUE): string {
  const instant = parseInstant(value)
  if (!instant) return fallback
  const year = instant.getUTCFullYear() === new Date().getUTCFullYear() ? undefined : 'numeric'
  return cachedDateFormat(DEFAULT_LOCALE, { timeZone: 'UTC', month: 'short', day: 'numeric', year }).format(instant)
}

/** What `toLocaleString` and `toLocaleDateString` answer, but from a kept formatter wherever that is possible. */
export function kitDateText(date: Date, kind: 'datetime' | 'date', locale: string, options: Options = {}): string {
  const mayNameZone = options.timeZoneName || options.timeStyle
  const timeZone = options.timeZone ?? (mayNameZone ? undefined : fixedOffsetZone(date))
  const hasFields = hasAny(options, DATE_FIELDS) || (kind === 'datetime' && hasAny(options, TIME_FIELDS))
  const fields = hasFields ? options : withMissingFields(options, kind)
  return dateText(date, kind, locale, { ...fields, timeZone }, cachedDateFormat)
}

/** The twin of `kitDateText` for the value formats. With a zone, a date-time text always shows both halves. */
export function valueDateText(date: Date, kind: DateTextKind, locale: string, options: Options = {}): string {
  return dateText(date, kind, locale, options.timeZone ? withMissingFields(options, kind) : options, valueDateFormat)
}

/**
 * The computer's offset at that moment as a zone, such as "+05:30". A formatter that is kept for "the local zone"
 * would go on showing the old one after the computer has travelled.
 */
export function fixedOffsetZone(date: Date): string | undefined {
  const minutesEast = -date.getTimezoneOffset()
  // Before 1970 offsets had seconds, which engines round in different ways.
  if (!Number.isInteger(minutesEast) || date.getTime() < 0 || !acceptsOffsetZones()) return undefined
  const minutes = Math.abs(minutesEast)
  return `${minutesEast < 0 ? '-' : '+'}${twoDigits(Math.floor(minutes / 60))}:${twoDigits(minutes % 60)}`
}

let offsetZonesAccepted: boolean | undefined

function acceptsOffsetZones(): boolean {
  offsetZonesAccepted ??= isValidTimeZone('+05:45')
  return offsetZonesAccepted
}

function dateText(date: Date, kind: DateTextKind, locale: string, options: Options, formatOf: typeof cachedDateFormat) {
  const hasOtherStyle = (kind === 'date' && options.timeStyle) || (kind === 'time' && options.dateStyle)
  const write = () =>
    options.timeZone && !hasOtherStyle
      ? formatOf(locale, options).format(date)
      : date[PLATFORM_TEXTS[kind]](locale, options)
  return nullIfThrown(write) ?? INVALID_DATE
}

function withMissingFields(options: Options, kind: DateTextKind): Options {
  return {
    ...options,
    ...(kind !== 'time' && !hasAny(options, DATE_FIELDS) && NUMERIC_DATE),
    ...(kind !== 'date' && !hasAny(options, TIME_FIELDS) && NUMERIC_TIME),
  }
}

function hasAny(options: Options, fields: readonly (keyof Options)[]): boolean {
  return fields.some((field) => options[field] !== undefined)
}
