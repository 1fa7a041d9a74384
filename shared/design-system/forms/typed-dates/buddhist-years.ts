import { typingLocale } from '@quendal/kit/format-time/display-settings'
import { cachedDateFormat } from '@quendal/kit/format-time/formatters'

/** In Thailand 2026 is 2569. */
export const BUDDHIST_YEARS_AHEAD = 543

/** The calendar of the person's computer, such as "gregory". */
export const ownCalendar = (): string => cachedDateFormat(typingLocale('days'), {}).resolvedOptions().calendar

/** Whether the person's computer counts the years so. */
export const countsBuddhistYears = (): boolean => ownCalendar() === 'buddhist'

/** Those of the last and the next hundred years, by themselves or at the end of "30122569". */
const BUDDHIST_YEAR = /(?<=^\d{4}|(?<!\d))2[456]\d\d(?!\d)/g
/** Programs write the days of all countries like this. */
const ISO_DAY = /^\d{4}-\d{2}-\d{2}/

/** The date with the year that it has elsewhere, where somebody in Thailand has written it. */
export function inGregorianYears(date: string, isThai: boolean): string {
  if (ISO_DAY.test(date)) return date
  return date.replace(BUDDHIST_YEAR, (year) =>
    isThai || countsBuddhistYears() ? String(Number(year) - BUDDHIST_YEARS_AHEAD) : year,
  )
}
