import { isFiniteNumber } from '../../values/unknown-value'
import { NO_VALUE } from '../no-value'
import { countInWords, DAY, HOUR, largestUnit, MINUTE, SECOND, type TimeUnit, twoDigits } from './units'

export interface DurationOptions {
  /** "1:05", "1m 05s", "1 min" or "1 minute". */
  readonly style?: 'clock' | 'compact' | 'coarse' | 'long'
  readonly fallback?: string
  /** Shows a negative length with its sign, where it would otherwise count as missing. */
  readonly signed?: boolean
  /** Clock style: "minute" writes hours and minutes, and seconds only when there are some. */
  readonly granularity?: 'second' | 'minute'
  /** Clock style: two digits for the first part too. */
  readonly padded?: boolean
  /** By default the long style rounds down and the others to the nearest. */
  readonly round?: 'down' | 'nearest'
  /** Compact style: tenths of a millisecond, and hundredths of a second below a minute. */
  readonly precision?: 'fine'
  /** Long style: "2 hours 5 minutes". */
  readonly parts?: 1 | 2
  /** Long style: "sec", "min", "hr". */
  readonly abbreviate?: boolean
}

type Round = (count: number) => number

const DURATION_UNITS = [SECOND, MINUTE, HOUR, DAY]

export function formatDuration(ms: unknown, options: DurationOptions = {}): string {
  const { style = 'clock', fallback = style === 'clock' ? '0:00' : NO_VALUE } = options
  if (!isFiniteNumber(ms)) return fallback
  if (ms >= 0) return lengthText(ms, options)
  if (options.signed) return `-${lengthText(-ms, options)}`
  return style === 'clock' ? clockText(0, options) : fallback
}

export function formatDurationSeconds(seconds: unknown, options?: DurationOptions): string {
  return formatDuration(isFiniteNumber(seconds) ? seconds * SECOND.ms : undefined, options)
}

function lengthText(ms: number, options: DurationOptions): string {
  const { style = 'clock', round: rounding = style === 'long' ? 'down' : 'nearest' } = options
  const round = rounding === 'down' ? Math.floor : Math.round
  if (style === 'clock') return clockText(ms, options)
  if (style === 'compact') return (options.precision === 'fine' && fineText(ms)) || compactText(ms, round)
  if (style === 'coarse') return coarseText(ms, round)
  return longText(ms, round, options)
}

function clockText(ms: number, { granularity, padded }: DurationOptions): string {
  const { hours, minutes, seconds } = clockParts(Math.floor(ms / SECOND.ms))
  if (granularity === 'minute') return `${hours}:${twoDigits(minutes)}${seconds ? `:${twoDigits(seconds)}` : ''}`
  const first = padded ? twoDigits : String
  return hours
    ? `${first(hours)}:${twoDigits(minutes)}:${twoDigits(seconds)}`
    : `${first(minutes)}:${twoDigits(seconds)}`
}

/** The limits are where rounding would write "1000ms" and "60.00s". */
function fineText(ms: number): string | undefined {
  if (ms < 999.95) return `${Math.round(ms * 10) / 10}ms`
  return ms < 59_995 ? `${(ms / SECOND.ms).toFixed(2)}s` : undefined
}

function compactText(ms: number, round: Round): string {
  if (ms < SECOND.ms) return `${round(ms)}ms`
  if (ms < 10 * SECOND.ms) return `${round(ms / 100) / 10}s`
  if (ms < MINUTE.ms) return `${round(ms / SECOND.ms)}s`
  const { hours, minutes, seconds } = clockParts(round(ms / SECOND.ms))
  return hours ? `${hours}h ${twoDigits(minutes)}m` : `${minutes}m ${twoDigits(seconds)}s`
}

function coarseText(ms: number, round: Round): string {
  const minutes = round(ms / MINUTE.ms)
  if (minutes < 1) return '< 1 min'
  if (minutes < 60) return `${minutes} min`
  return twoParts(minutes * MINUTE.ms, (count, unit) => `${count}${unit.suffix}`)
}

function longText(ms: number, round: Round, { parts, abbreviate }: DurationOptions): string {
  if (ms < SECOND.ms) return abbreviate ? '< 1 sec' : 'less than a second'
  const unitText = (count: number, unit: TimeUnit) =>
    abbreviate && unit.abbreviation ? `${count} ${unit.abbreviation}` : countInWords(count, unit)

  const largest = largestUnit(DURATION_UNITS, ms)
  const step = parts === 2 ? unitBelow(largest) : largest
  // Rounding can reach the next unit: 59.5 minutes are "1 hour".
  const rounded = round(ms / step.ms) * step.ms
  return twoParts(rounded, unitText)
}

/** The count of the largest unit, then that of the unit below it unless it is 0. */
function twoParts(ms: number, unitText: (count: number, unit: TimeUnit) => string): string {
  const unit = largestUnit(DURATION_UNITS, ms)
  const below = unitBelow(unit)
  const first = unitText(Math.floor(ms / unit.ms), unit)
  const rest = Math.floor((ms % unit.ms) / below.ms)
  return rest ? `${first} ${unitText(rest, below)}` : first
}

function unitBelow(unit: TimeUnit): TimeUnit {
  return DURATION_UNITS[DURATION_UNITS.indexOf(unit) - 1] ?? SECOND
}

function clockParts(totalSeconds: number) {
  const totalMinutes = Math.floor(totalSeconds / 60)
  return { hours: Math.floor(totalMinutes / 60), minutes: totalMinutes % 60, seconds: totalSeconds % 60 }
}
