// A typed time is what a clock on the wall showed. Where clocks change, it may have shown it twice, or not at all.
import { displayTimeZone, isValidTimeZone } from '.'
import { DAY_MS, ownZone, wallTimeOf } from './wall-time'

const zoneOf = (zone: string | null | undefined): string =>
  [zone, displayTimeZone()].find((one) => one && isValidTimeZone(one)) ?? ownZone()

interface ClockMoment {
  readonly instant: Date
  readonly clock: 'exact' | 'twice' | 'skipped'
  readonly zone: string
}

/** The moment when clocks in the zone show this time, which is given as the milliseconds at which UTC shows it. */
export function momentOfWallTime(wallTime: number, given: string | null | undefined): ClockMoment {
  const zone = zoneOf(given)
  const candidates = [wallTime - DAY_MS, wallTime + DAY_MS].map((near) => wallTime - (wallTimeOf(zone, near) - near))
  const exact = [...new Set(candidates)]
    .filter((instant) => wallTimeOf(zone, instant) === wallTime)
    .sort((a, b) => a - b)
  const clock = exact.length > 1 ? 'twice' : exact.length === 1 ? 'exact' : 'skipped'
  return { instant: new Date(exact.at(-1) ?? candidates[0] ?? wallTime), clock, zone }
}

export interface CalendarParts {
  readonly year: number
  readonly month: number
  readonly day: number
  readonly hour: number
  readonly minute: number
  readonly second: number
}

/** What calendar and clock show at that moment. */
export function calendarPartsInZone(instant: Date | number, zone?: string | null): CalendarParts {
  const shown = new Date(wallTimeOf(zoneOf(zone), Number(instant)))
  return {
    year: shown.getUTCFullYear(),
    month: shown.getUTCMonth() + 1,
    day: shown.getUTCDate(),
    hour: shown.getUTCHours(),
    minute: shown.getUTCMinutes(),
    second: shown.getUTCSeconds(),
  }
}
