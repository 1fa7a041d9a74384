import { displayLocale } from '@quendal/kit/format-time/display-settings'
import { cachedDateFormat, isValidLocale } from '@quendal/kit/format-time/formatters'

/** The locale that counts. One that the platform does not know is as good as none. */
export const usedLocale = (locale: string | undefined): string =>
  locale && isValidLocale(locale) ? locale : displayLocale()

type Fields = Omit<Intl.DateTimeFormatOptions, 'timeZone' | 'calendar' | 'numberingSystem'>

/** Whatever the locale's own calendar and digits, days are written in those that can be typed everywhere. */
export const gregorianFormat = (locale: string | undefined, fields: Fields): Intl.DateTimeFormat =>
  cachedDateFormat(usedLocale(locale), { ...fields, timeZone: 'UTC', calendar: 'gregory', numberingSystem: 'latn' })
