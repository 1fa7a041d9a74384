import { tableZone } from '@quendal/data-table/rules/columns/moments'
import { isIsoDay } from '@quendal/kit/format-time'
import { momentOfWallTime } from '@quendal/kit/format-time/wall-clock'
import { DAY_MS, wallTimeOf } from '@quendal/kit/format-time/wall-time'
import { isFiniteNumber } from '@quendal/kit/unknown-value'

export type FillSeries =
  | { readonly kind: 'number'; readonly step: number }
  /** In days. */
  | { readonly kind: 'date'; readonly step: number }
  /** In days, at the same time by the clocks here: a weekly appointment stays at nine when summer time begins. */
  | { readonly kind: 'moment'; readonly step: number }
  | { readonly kind: 'none' }

const NONE: FillSeries = { kind: 'none' }
const MOST_DECIMALS = 15

function decimalsOf(number: number): number {
  const [, digits = '', exponent = '0'] = /^-?\d+(?:\.(\d+))?(?:e([+-]\d+))?$/.exec(String(number)) ?? []
  return Math.max(0, digits.length - Number(exponent))
}

/**
 * The sum, reckoned in whole numbers of the smallest decimal that the numbers have: else 0.1 and 0.2 are
 * 0.30000000000000004.
 */
function addDecimals(one: number, other: number): number {
  const decimals = Math.max(decimalsOf(one), decimalsOf(other))
  const scale = 10 ** decimals
  const whole = Math.round(one * scale) + Math.round(other * scale)
  if (decimals > MOST_DECIMALS || !Number.isSafeInteger(whole)) return one + other
  return Number((whole / scale).toFixed(decimals))
}

/** A date in two parts: its day in the calendar, and what follows it in the text. */
interface CalendarDate {
  /** Since 1970. */
  readonly day: number
  readonly rest: string
}

const REST = /^(?:[T ]\d{2}:\d{2}(?::\d{2}(?:\.\d+)?)?(?:Z|[+-]\d{2}(?::?\d{2})?)?)?$/

/** Only ISO dates are dates: engines also read "Item 1" as one. */
function readCalendarDate(value: unknown): CalendarDate | undefined {
  const text = value instanceof Date && !Number.isNaN(value.getTime()) ? value.toISOString() : value
  if (typeof text !== 'string') return undefined
  const [dayText, rest] = [text.slice(0, 10), text.slice(10)]
  return isIsoDay(dayText) && REST.test(rest) ? { day: Date.parse(dayText) / DAY_MS, rest } : undefined
}

/** The date that many days later, as it was written. */
function addDays(value: unknown, days: number): unknown {
  const date = readCalendarDate(value)
  if (!date) return value
  const later = new Date((date.day + days) * DAY_MS)
  if (Number.isNaN(later.getTime())) return value
  const text = later.toISOString().slice(0, 10) + date.rest
  return value instanceof Date ? new Date(text) : text
}

const NAMES_ZONE = /(?:Z|[+-]\d{2}(?::?\d{2})?)$/

/** What clocks here show at the moment; nothing for a value that names none. */
function shownWallTime(value: unknown): number | undefined {
  const date = readCalendarDate(value)
  const moment = date && NAMES_ZONE.test(date.rest) ? new Date(value as string | Date).getTime() : Number.NaN
  return Number.isNaN(moment) ? undefined : wallTimeOf(tableZone(), moment)
}

function addDaysByClock(value: unknown, days: number): unknown {
  const shown = shownWallTime(value)
  if (shown === undefined) return value
  const { instant } = momentOfWallTime(shown + days * DAY_MS, tableZone())
  return value instanceof Date ? instant : instant.toISOString()
}

/** The one step between neighbours; nothing where they differ. */
function stepOf(values: readonly number[], difference: (from: number, to: number) => number): number | undefined {
  const steps = values.slice(1).map((value, at) => difference(values[at] ?? value, value))
  return steps.every((step) => step === steps[0]) ? steps[0] : undefined
}

/** What the values go on with when they are filled into further cells. `showsTime`: they are shown with their time. */
export function detectFillSeries(values: readonly unknown[], showsTime = false): FillSeries {
  if (values.length < 2) return NONE
  if (values.every(isFiniteNumber)) {
    const step = stepOf(values, (from, to) => addDecimals(to, -from))
    return step === undefined ? NONE : { kind: 'number', step }
  }
  const shown = showsTime ? values.flatMap((value) => shownWallTime(value) ?? []) : []
  if (shown.length === values.length) {
    const step = stepOf(shown, (from, to) => (to - from) / DAY_MS)
    return Number.isInteger(step) ? { kind: 'moment', step: Number(step) } : NONE
  }
  const dates = values.flatMap((value) => readCalendarDate(value) ?? [])
  const isEven = dates.length === values.length && dates.every(({ rest }) => rest === dates[0]?.rest)
  const step = isEven
    ? stepOf(
        dates.map(({ day }) => day),
        (from, to) => to - from,
      )
    : undefined
  return step === undefined ? NONE : { kind: 'date', step }
}

/** The value that many steps after the given one; before it where the number is negative. */
export function continueSeries(series: FillSeries, from: unknown, steps: number): unknown {
  if (series.kind === 'moment') return addDaysByClock(from, series.step * steps)
  if (series.kind === 'date') return addDays(from, series.step * steps)
  if (series.kind === 'none' || !isFiniteNumber(from)) return from
  // The product of a decimal may have more digits than it has.
  const distance = Number((series.step * steps).toFixed(Math.min(decimalsOf(series.step), MOST_DECIMALS)))
  return addDecimals(from, distance)
}
