const CLOCK_TIME = /\d:\d{2}/
const ENDS_IN_OFFSET = /(?:z|[+-]\d{2}(?::?\d{2})?)$/i
const ZONE_WORD = /\b(?:GMT|UTC?|[ECMP][SD]T)\b/i

/** WebKit reads "2025-03-05 14:30Z", but not "2025-03-05 14:30 GMT". */
const ISO_WITH_ZONE_WORD = /^(\d{4}-\d{2}-\d{2}[T ][\d:.]+) ?(?:GMT|UTC)$/i

const DATE_ONLY = /^(\d{4})-(\d{2})-(\d{2})$/
/** How a column of instants holds a plain day. */
const DAY_AT_MIDNIGHT = /^(\d{4}-\d{2}-\d{2})[T ]00:00(?::00(?:\.0+)?)?(?:Z|\+00(?::?00)?)?$/

/** A date, milliseconds or a text, read by the platform's own rules; null when that gives no valid date. */
export function toDate(value: unknown): Date | null {
  const given = typeof value === 'string' ? value.replace(ISO_WITH_ZONE_WORD, '$1Z') : value
  const date = typeof given === 'number' || typeof given === 'string' ? new Date(given) : given
  return date instanceof Date && !Number.isNaN(date.getTime()) ? date : null
}

/** The instant that a value names. A date and time without a zone is read as UTC, as servers write it. */
export function parseInstant(value: unknown): Date | null {
  if (typeof value !== 'string') return toDate(value)
  return (CLOCK_TIME.test(value) && wallClockInUtc(value)) || toDate(value.trim())
}

/**
 * A text without a zone names what a clock on the wall shows. This is the moment when clocks in UTC show that: written
 * in UTC again, it reads as it was stored, whatever the display zone, and also in the hour that is skipped in spring.
 */
export function wallClockInUtc(value: unknown): Date | null {
  const text = typeof value === 'string' ? value.trim() : ''
  if (ZONE_WORD.test(text) || (CLOCK_TIME.test(text) && ENDS_IN_OFFSET.test(text))) return null
  // WebKit takes the "Z" only behind the ISO form and "GMT" only behind others. Parts such as "2025-3" are UTC anyway.
  return toDate(`${text}Z`) ?? toDate(`${text} GMT`) ?? toDate(text)
}

/** As `parseInstant`, but the very start of 1970 counts as missing: it is what a time that was never set holds. */
export function parseInstantNonZero(value: unknown): Date | null {
  const instant = parseInstant(value)
  return instant?.getTime() === 0 ? null : instant
}

/** A stored date. A day without a time is that day here, where the platform would read it as midnight in UTC. */
export function readDateValue(value: unknown): Date | null {
  if (typeof value !== 'string') return toDate(value)
  const day = DATE_ONLY.exec(value.trim())
  return day ? localDay(Number(day[1]), Number(day[2]) - 1, Number(day[3])) : toDate(value.trim())
}

/** As `readDateValue`, for a value that is known to mean a day. */
export function readDateValueText(value: unknown): Date | null {
  return readDateValue(dayWrittenAsMidnight(value) ?? value)
}

/** "2025-03-05" for "2025-03-05T00:00:00Z". */
export function dayWrittenAsMidnight(value: unknown): string | undefined {
  return typeof value === 'string' ? DAY_AT_MIDNIGHT.exec(value.trim())?.[1] : undefined
}

function localDay(year: number, monthIndex: number, day: number): Date | null {
  const date = new Date(2000, 0, 1)
  // The constructor would move a year below 100 into the 1900s.
  date.setFullYear(year, monthIndex, day)
  return date.getMonth() === monthIndex && date.getDate() === day ? date : null
}
