/**
 * Defines units of time with fixed lengths and turns counts of them into text; dividing a time by
 * the chosen unit's ms is left to the caller.
 */
const DAY_MS = 86_400_000

export interface TimeUnit {
  readonly word: 'second' | 'minute' | 'hour' | 'day' | 'week' | 'month' | 'year'
  readonly ms: number
  /** What follows a count directly: "3h". */
  readonly suffix: string
  readonly abbreviation?: string
}

export const SECOND: TimeUnit = { word: 'second', ms: 1000, suffix: 's', abbreviation: 'sec' }
export const MINUTE: TimeUnit = { word: 'minute', ms: 60_000, suffix: 'm', abbreviation: 'min' }
export const HOUR: TimeUnit = { word: 'hour', ms: 3_600_000, suffix: 'h', abbreviation: 'hr' }
export const DAY: TimeUnit = { word: 'day', ms: DAY_MS, suffix: 'd' }
export const WEEK: TimeUnit = { word: 'week', ms: 7 * DAY_MS, suffix: 'w' }
/**
 * Fixed at 30 days, so 364 days still fall short of a year and count in months.
 */
export const MONTH: TimeUnit = { word: 'month', ms: 30 * DAY_MS, suffix: 'mo' }
export const YEAR: TimeUnit = { word: 'year', ms: 365 * DAY_MS, suffix: 'y' }

/** The largest of the units, given smallest first, that the time reaches; the second when it reaches none. */
export function largestUnit(units: readonly TimeUnit[], ms: number): TimeUnit {
  // The search runs from the end of the list: 90,000 ms against second, minute and hour stops at
  // the minute.
  return units.findLast((unit) => ms >= unit.ms) ?? SECOND
}

export function countInWords(count: number, { word }: TimeUnit): string {
  // Only exactly 1 goes without the "s"; 0 and 1.5 take it.
  return `${count} ${word}${count === 1 ? '' : 's'}`
}

export function twoDigits(count: number): string {
  return String(count).padStart(2, '0')
}
