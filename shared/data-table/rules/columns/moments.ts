import { displayTimeZone, isIsoDay, wallClockInUtc } from '@quendal/kit/format-time'
import { toDate } from '@quendal/kit/format-time/instants'
import { ownZone } from '@quendal/kit/format-time/wall-time'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { zoneClock } from './zone-clock'

/** The one time zone of all tables: the one that the page shows dates in, else the computer's. */
export const tableZone = (): string => displayTimeZone() ?? ownZone()

/** Times since 1970 come in seconds or in milliseconds, and no table is about the few years where both could be meant. */
const LEAST_MILLISECONDS = 1e11

export const momentOfNumber = (value: number): number => (Math.abs(value) < LEAST_MILLISECONDS ? value * 1000 : value)

/** A year, or parts of a date. Engines read a date from "Item 1" too. */
const LIKE_A_DATE = /^\d{4}$|\d\D+\d/

/**
 * Reads the moments of many cells, in milliseconds; nothing for a value that names none. A date without a time begins
 * at midnight of the zone, and a time without a zone is what the zone's clocks show. Both are asked once for each text.
 */
export function momentReader(zone = tableZone(), clock = zoneClock(zone)): (value: unknown) => number | undefined {
  const known = new Map<string, number | undefined>()

  const momentOfText = (text: string): number | undefined => {
    if (!LIKE_A_DATE.test(text)) return undefined
    if (isIsoDay(text)) return clock.startOfDate(Date.parse(text))
    const wallTime = wallClockInUtc(text)?.getTime()
    return wallTime === undefined ? toDate(text)?.getTime() : clock.momentOf(wallTime)
  }

  return (value) => {
    if (typeof value === 'number') return isFiniteNumber(value) ? momentOfNumber(value) : undefined
    if (typeof value !== 'string') return toDate(value)?.getTime()
    const text = value.trim()
    if (!known.has(text)) known.set(text, momentOfText(text))
    return known.get(text)
  }
}
