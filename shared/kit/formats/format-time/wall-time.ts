// A "wall time" here is what a zone's clocks show, written as the milliseconds at which UTC shows the same.
// A calendar date is the wall time of its midnight, so dates can be counted without daylight saving.

export const DAY_MS = 86_400_000
const MINUTE_MS = 60_000

/** Making a formatter costs a hundred times more than using one. */
const clocks = new Map<string, Intl.DateTimeFormat>()

function clockOf(timeZone: string): Intl.DateTimeFormat {
  const digits = 'numeric'
  const parts = { year: digits, month: digits, day: digits, hour: digits, minute: digits, second: digits } as const
  const clock = clocks.get(timeZone) ?? new Intl.DateTimeFormat('en-US', { timeZone, hourCycle: 'h23', ...parts })
  clocks.set(timeZone, clock)
  return clock
}

export function isValidZone(zone: unknown): zone is string {
  try {
    return typeof zone === 'string' && Boolean(clockOf(zone))
  } catch {
    // The runtime tells only by a failure that it does not know a zone.
    return false
  }
}

let own = { zone: '', asked: Number.NEGATIVE_INFINITY }

/** The computer's zone. It can travel, so it is asked anew each second, but not for each of a thousand dates. */
export function ownZone(): string {
  const now = Date.now()
  if (Math.abs(now - own.asked) >= 1000) {
    own = { zone: new Intl.DateTimeFormat().resolvedOptions().timeZone, asked: now }
  }
  return own.zone
}

/** In whole seconds. */
export function wallTimeOf(zone: string, instant: number): number {
  const parts = clockOf(zone).formatToParts(instant)
  const part = (name: Intl.DateTimeFormatPartTypes) => Number(parts.find(({ type }) => type === name)?.value)
  return Date.UTC(part('year'), part('month') - 1, part('day'), part('hour'), part('minute'), part('second'))
}

export const dateInZone = (zone: string, instant: number) => Math.floor(wallTimeOf(zone, instant) / DAY_MS) * DAY_MS

/** The first instant of a date. Where clocks change at midnight, that may be 01:00, or the first of two midnights. */
export function startOfDate(zone: string, date: number): number {
  const byOffsetsAround = [date - DAY_MS, date + DAY_MS].map((near) => date - (wallTimeOf(zone, near) - near))
  const earlier = Math.min(...byOffsetsAround)
  return wallTimeOf(zone, earlier) >= date ? earlier : Math.max(...byOffsetsAround)
}

/** Such as "2025-01-15T00:00:00-05:00". */
export function zonedInstantText(zone: string, instant: number | Date): string {
  const wholeSeconds = Math.floor(Number(instant) / 1000) * 1000
  const wallTime = wallTimeOf(zone, wholeSeconds)
  const offsetMinutes = Math.round((wallTime - wholeSeconds) / MINUTE_MS)
  const offset = new Date(Math.abs(offsetMinutes) * MINUTE_MS).toISOString().slice(11, 16)
  return `${new Date(wallTime).toISOString().slice(0, 19)}${offsetMinutes < 0 ? '-' : '+'}${offset}`
}
