import { CalendarDate, getDayOfWeek } from '@internationalized/date'
import { typingLocale } from '@quendal/kit/format-time/display-settings'
import { isValidLocale } from '@quendal/kit/format-time/formatters'

const SUNDAY = new CalendarDate(2024, 3, 3)

/** The weekday on which weeks begin there, or else in the person's country, in whatever language the page is; Sunday is 0. */
export const weekStart = (locale?: string): number =>
  (7 - getDayOfWeek(SUNDAY, locale && isValidLocale(locale) ? locale : typingLocale('days'))) % 7

/** The weekdays of a week that begins on that one. */
export const weekdayOrder = (start: number): number[] => [0, 1, 2, 3, 4, 5, 6].map((day) => (start + day) % 7)

/** The six weeks around a month, which is counted from 0. */
export function monthGrid(year: number, month: number, start: number): Date[] {
  const dayOfMonth = (day: number): Date => {
    const date = new Date(2000, 0, 1)
    // The constructor would move a year below 100 into the 1900s.
    date.setFullYear(year, month, day)
    return date
  }
  const daysBefore = (dayOfMonth(1).getDay() - start + 7) % 7
  return Array.from({ length: 42 }, (_, index) => dayOfMonth(1 - daysBefore + index))
}

export interface DateRange {
  readonly start: string | null
  readonly end: string | null
}

/**
 * A start that moves past the end takes it along. Changing places instead would make a period that is moved from March
 * to June reach from March to June.
 */
export const orderedRange = ({ start, end }: DateRange): DateRange =>
  start && end && start > end ? { start, end: start } : { start, end }
