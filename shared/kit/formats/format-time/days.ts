// Calendar days travel as day strings, "2024-03-05": they carry no time and no zone, and compare as texts.
import { isValidTimeZone } from './formatters'
import { dateInZone, startOfDate } from './wall-time'

/** Midnight of that day by this computer's calendar. A month or day beyond its end rolls over into the next. */
export function parseIsoDay(text: string): Date | undefined {
  const [year, month, day] = text.split('-').map(Number)
  if (!year || !month || !day) return undefined
  const date = new Date(2000, 0, 1)
  // The constructor would move a year below 100 into the 1900s.
  date.setFullYear(year, month - 1, day)
  return date
}

/** The day that this computer's calendar shows at that moment. */
export function isoDayOf(date: Date): string {
  const [year, month, day] = [date.getFullYear(), date.getMonth() + 1, date.getDate()]
  return `${String(year).padStart(4, '0')}-${String(month).padStart(2, '0')}-${String(day).padStart(2, '0')}`
}

/** Whether the text names a day that exists. */
export function isIsoDay(text: string): boolean {
  const day = /^\d{4}-\d{2}-\d{2}$/.test(text) ? parseIsoDay(text) : undefined
  return day !== undefined && isoDayOf(day) === text
}

const knownZone = (zone: string): string => (isValidTimeZone(zone) ? zone : 'UTC')

/** The day that calendars in the zone show; an unknown zone counts as UTC. */
export function todayInZone(zone: string, instant: Date | number = Date.now()): string {
  return new Date(dateInZone(knownZone(zone), Number(instant))).toISOString().slice(0, 10)
}

/** The first instant of the day in the zone: midnight, or 01:00 where clocks skip midnight on that day. */
export function zonedDayStart(zone: string, day: string): Date {
  const date = Date.parse(day)
  return new Date(Number.isNaN(date) ? date : startOfDate(knownZone(zone), date))
}
