import { isIsoDay, isValidTimeZone, kitDateText, parseInstant, zoneAbbreviation } from '@quendal/kit/format-time'

/** "Mar 4", with the year unless it is this one there. */
function dayText(moment: Date, timeZone: string, now: Date): string {
  const yearOf = (date: Date) => kitDateText(date, 'date', 'en-US', { year: 'numeric', timeZone })
  const year = yearOf(moment) === yearOf(now) ? undefined : 'numeric'
  return kitDateText(moment, 'date', 'en-US', { month: 'short', day: 'numeric', year, timeZone })
}

/** The day alone; null for what is no date. It is the same day for every reader. */
export function plainDate(value: string | null | undefined, now = new Date()): string | null {
  const moment = value ? parseInstant(value) : null
  return moment && dayText(moment, 'UTC', now)
}

/**
 * A moment as the company's clocks show it, "Mar 4 · 3:07 PM PST"; null for what is no date. A plain day has no time and
 * is that day everywhere, and a zone that the engine doesn't know counts as none.
 */
export function dateTimeInZone(
  value: string | null | undefined,
  zone: string | null | undefined,
  now = new Date(),
): string | null {
  const moment = value ? parseInstant(value) : null
  if (!value || !moment) return null
  if (!zone || !isValidTimeZone(zone) || isIsoDay(value.trim())) return plainDate(value, now)
  const time = kitDateText(moment, 'datetime', 'en-US', { hour: 'numeric', minute: '2-digit', timeZone: zone })
  const name = zoneAbbreviation(zone, moment)
  return `${dayText(moment, zone, now)} · ${time}${name ? ` ${name}` : ''}`
}
