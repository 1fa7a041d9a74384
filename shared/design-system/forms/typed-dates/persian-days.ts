import { CalendarDate, GregorianCalendar, PersianCalendar, toCalendar } from '@internationalized/date'
import { ownCalendar } from './buddhist-years'

/** In Iran the 30th of December 2026 is the 9th day of the 10th month of 1405. */
export const countsPersianYears = (): boolean => ownCalendar() === 'persian'

/** Of the last and the next hundred years: "1405/10/9" and "9/10/1405". */
const PERSIAN_DAY = /(?<!\d)(?:(1[34]\d\d)([/.-])(\d{1,2})\2(\d{1,2})|(\d{1,2})([/.-])(\d{1,2})\6(1[34]\d\d))(?!\d)/
const RUN_TOGETHER = /^(1[34]\d\d)(\d\d)(\d\d)$/
const MONTHS = 'فروردین اردیبهشت خرداد تیر مرداد شهریور مهر آبان آذر دی بهمن اسفند'.split(' ')
/** As in "9 دی 1405", also with the letter of Arabic keyboards. */
const WORDED_DAY = new RegExp(`(?<!\\d)(\\d{1,2}) (${MONTHS.join('|').replaceAll('ی', '[یي]')}) (1[34]\\d\\d)(?!\\d)`)

/** No day at all for one that the calendar doesn't have: elsewhere the same numbers may be one, but of the Middle Ages. */
function gregorianDay(year: number, month: number, day: number): string {
  const persian = new CalendarDate(new PersianCalendar(), year, month, day)
  const isDay = persian.month === month && persian.day === day
  return isDay ? toCalendar(persian, new GregorianCalendar()).toString() : `${year}-${month}-0`
}

/** The date as it is called elsewhere, where the person's computer has the Persian calendar or the month's name is of it. */
export function withGregorianDay(date: string): string {
  const inDigits = date.replace(WORDED_DAY, (_, day, month, year) =>
    gregorianDay(Number(year), MONTHS.indexOf(month.replaceAll('ي', 'ی')) + 1, Number(day)),
  )
  if (!countsPersianYears()) return inDigits
  return inDigits
    .replace(RUN_TOGETHER, '$1/$2/$3')
    .replace(PERSIAN_DAY, (_, year, _sign, month, day, firstDay, _otherSign, thenMonth, lastYear) =>
      gregorianDay(Number(year ?? lastYear), Number(month ?? thenMonth), Number(day ?? firstDay)),
    )
}
