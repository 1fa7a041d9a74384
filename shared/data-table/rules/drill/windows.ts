// The texts by which a question is narrowed in time: "7d", "today", "2024-05-01..2024-06-01". They stand in addresses.
import { momentReader, tableZone } from '@quendal/data-table/rules/columns/moments'
import { zoneClock } from '@quendal/data-table/rules/columns/zone-clock'
import { countedNoun } from '@quendal/kit/format'
import { zoneAbbreviation } from '@quendal/kit/format-time'
import { cachedDateFormat } from '@quendal/kit/format-time/formatters'
import { calendarPartsInZone } from '@quendal/kit/format-time/wall-clock'
import { DAY_MS } from '@quendal/kit/format-time/wall-time'
import { dayLabel, monthWord } from './time-grains'

const HOUR_MS = 3_600_000

const CALENDAR_WINDOWS: Readonly<Record<string, string>> = { today: 'Today', yesterday: 'Yesterday' }

/** What the window picker offers. */
export const DRILL_WINDOWS = ['today', 'yesterday', '24h', '7d', '30d', '90d', '365d'] as const

const SPAN = /^(\d{1,4})([hd])$/
/** An address turns the plus of an offset into a blank. */
const RANGE_END = /^\d{4}-\d{2}-\d{2}(?:T\d{2}:\d{2}(?::\d{2})?(?:Z|[+ -]\d{2}:\d{2})?)?$/

type Ends = readonly [from: string, to: string]

/** The ends of a custom range as texts, the second of which isn't included. */
function rangeEnds(window: string | null | undefined): Ends | undefined {
  const [from = '', to = '', ...rest] = (window ?? '').split('..')
  if (rest.length > 0 || !RANGE_END.test(from) || !RANGE_END.test(to)) return undefined
  const withPlus = (end: string) => end.replace(/ (?=\d{2}:\d{2}$)/, '+')
  return [withPlus(from), withPlus(to)]
}

export const isCustomWindow = (window: string | null | undefined): boolean => rangeEnds(window) !== undefined

export interface DateRange {
  readonly from: Date
  readonly to: Date
}

/** Nothing unless both ends of a custom range exist. What says no zone is meant in the given one. */
function customWindowRange(window: string | null | undefined, zone = tableZone()): DateRange | undefined {
  const ends = rangeEnds(window)
  const [from, to] = ends?.map(momentReader(zone)) ?? []
  return from === undefined || to === undefined ? undefined : { from: new Date(from), to: new Date(to) }
}

/** The end of a custom range, in minutes of UTC. */
export const customWindowEnd = (date: Date): string => `${date.toISOString().slice(0, 16)}Z`

/** The span that a window means now, as texts. `to` is not included. */
export function windowRange(
  window: string | null | undefined,
  now: Date | number = Date.now(),
  zone = tableZone(),
): { readonly from: string; readonly to: string } | undefined {
  const custom = rangeEnds(window)
  if (custom) return { from: custom[0], to: custom[1] }
  const range = (from: number, to: number) => ({ from: new Date(from).toISOString(), to: new Date(to).toISOString() })
  if (window === 'today' || window === 'yesterday') {
    const clock = zoneClock(zone)
    const today = Math.floor(clock.wallTimeAt(Number(now)) / DAY_MS) * DAY_MS
    const midnight = clock.startOfDate(today)
    return window === 'today' ? range(midnight, Number(now)) : range(clock.startOfDate(today - DAY_MS), midnight)
  }
  const [, count, unit] = SPAN.exec(window ?? '') ?? []
  return count ? range(Number(now) - Number(count) * (unit === 'h' ? HOUR_MS : DAY_MS), Number(now)) : undefined
}

const CLOCK = /T(\d{2}:\d{2})/
const OFFSET = /(?:Z|[+-]\d{2}:\d{2})$/

function zoneWord(end: string): string {
  const offset = CLOCK.test(end) ? OFFSET.exec(end)?.[0] : undefined
  if (!offset) return ''
  return offset === 'Z' || offset === '+00:00' ? ' UTC' : ` UTC${offset}`
}

function rangeLabel([from, to]: Ends): string {
  if (![from, to].some((end) => CLOCK.test(end))) return `${from} – ${to}`
  const clock = (end: string) => CLOCK.exec(end)?.[1] ?? '00:00'
  const isOneDay = from.slice(0, 10) === to.slice(0, 10)
  const last = isOneDay ? clock(to) : `${dayLabel(to) ?? to} ${clock(to)}`
  return `${dayLabel(from) ?? from} ${clock(from)} – ${last}${zoneWord(to) || zoneWord(from)}`
}

/** The window in words, by the digits of its text alone. */
export function windowLabel(window: string | null | undefined): string {
  if (!window) return 'All time'
  const preset = Object.hasOwn(CALENDAR_WINDOWS, window) ? CALENDAR_WINDOWS[window] : undefined
  if (preset) return preset
  const [, count, unit] = SPAN.exec(window) ?? []
  if (count) return `Last ${countedNoun(Number(count), unit === 'h' ? 'hour' : 'day')}`
  const ends = rangeEnds(window)
  if (ends) return rangeLabel(ends)
  const parts = window.split('..')
  return parts.length === 2 ? parts.join(' – ') : window
}

/** The window in full, with the zone in which it is told. */
export function windowTitle(window: string | null | undefined, { timeZone = tableZone() } = {}): string {
  const range = customWindowRange(window, timeZone)
  if (!range) return windowLabel(window)
  const style = { year: 'numeric', month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' } as const
  const format = cachedDateFormat('en-US', { ...style, timeZone })
  const zone = zoneAbbreviation(timeZone, range.to)
  return `${format.format(range.from)} – ${format.format(range.to)}${zone ? ` ${zone}` : ''}`
}

interface InstantParts {
  readonly year: number
  readonly month: number
  readonly day: number
  /** "Mar". */
  readonly monthWord: string
  /** "9 AM", "9:30 PM". */
  readonly clock: string
  readonly midnight: boolean
}

function instantParts(date: Date, zone = tableZone()): InstantParts {
  const { year, month, day, hour, minute } = calendarPartsInZone(date, zone)
  const minutes = minute === 0 ? '' : `:${String(minute).padStart(2, '0')}`
  return {
    year,
    month,
    day,
    monthWord: monthWord(month),
    clock: `${hour % 12 || 12}${minutes} ${hour < 12 ? 'AM' : 'PM'}`,
    midnight: hour === 0 && minute === 0,
  }
}

/** For buttons. A range of whole days names its last day, not the midnight after it. */
export function shortWindowLabel(window: string | null | undefined, zone = tableZone()): string {
  const range = customWindowRange(window, zone)
  if (!range) return windowLabel(window)
  const [from, to] = [instantParts(range.from, zone), instantParts(range.to, zone)]
  const isWholeDays = from.midnight && to.midnight && range.from < range.to
  const last = isWholeDays ? instantParts(new Date(range.to.getTime() - 1), zone) : to
  const [fromDay, lastDay] = [from, last].map((parts) => `${parts.monthWord} ${parts.day}`)
  const isOneDay = fromDay === lastDay && from.year === last.year
  if (isWholeDays) {
    if (isOneDay) return `${fromDay}, ${from.year}`
    return `${fromDay}${from.year === last.year ? '' : `, ${from.year}`} – ${lastDay}, ${last.year}`
  }
  const end = isOneDay ? to.clock : `${lastDay}, ${last.year}, ${to.clock}`
  return `${fromDay}, ${from.year}, ${from.clock} – ${end}`
}
