import { CalendarDate, GregorianCalendar, PersianCalendar, toCalendar } from '@internationalized/date'
import { ownCalendar } from './buddhist-years'

/** In Iran the 30th of December 2026 is the 9th day of the 10th month of 1405. */
export const countsPersianYears = (): boolean => ownCalendar() === 'persian'

/** Of the last and the next hundred years: "1405/10/9" and "9/10/1405". */
const PERSIAN_DAY = /(?<!\d)(?:(1[34]\d\d)([/.-])(\d{1,2})\2(\d{1,2})|(\d{1,2})([/.-])(\d{1,2})\6(1[34]\d\d))(?!\d)/

/** The date as it is called elsewhere, where the person's computer has the Persian calendar. */
export const withGregorianDay = (date: string): string =>
  date.replace(PERSIAN_DAY, (written, year, _sign, month, day, firstDay, _otherSign, thenMonth, lastYear) => {
    if (!countsPersianYears()) return written
    const fields = [year ?? lastYear, month ?? thenMonth, day ?? firstDay].map(Number) as [number, number, number]
    const persian = new CalendarDate(new PersianCalendar(), ...fields)
    const isDay = persian.month === fields[1] && persian.day === fields[2]
    // Elsewhere the same numbers may be a day, but of the Middle Ages.
    return isDay ? toCalendar(persian, new GregorianCalendar()).toString() : `${fields[0]}-${fields[1]}-0`
  })
