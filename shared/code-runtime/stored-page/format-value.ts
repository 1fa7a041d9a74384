/*
 * Turns the values handed to a page file's `fmt` into American English text: the current year,
 * numbers, money, dates and distances in days. A value that is no number, or that cannot be read
 * as a date, comes back as plain text, while an unknown format name throws.
 */
import { formatMoney } from '@quendal/kit/format'
import { formatNumber, kitDateText, readDateValue } from '@quendal/kit/format-time'
import { textOf } from '@quendal/kit/unknown-value'

const LOCALE = 'en-US'
const DAY_MS = 86_400_000

/** Made once, on first use: a list may ask for hundreds. */
let dayWords: Intl.RelativeTimeFormat | undefined

/**
 * Null and undefined become empty text and never reach `textOf`.
 */
const plainText = (value: unknown) => (value == null ? '' : textOf(value))

const dateOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? readDateValue(value) : null

/** Days are counted by the calendar: late in the evening, tomorrow is still a day away. */
function calendarDaysBetween(from: Date, to: Date): number {
  // `Date.UTC` over the local calendar fields leaves out the clock and daylight saving, so the
  // difference is whole: 23:30 on 4 May to 00:15 on 5 May gives 1.
  const dayNumber = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY_MS
  return dayNumber(to) - dayNumber(from)
}

/** The `fmt` of page files. */
export function formatPageValue(format: string, values: readonly unknown[], time: Date | number): string {
  const now = new Date(time)
  const [value, currency] = values
  switch (format) {
    case 'year':
      return String(now.getFullYear())
    case 'number':
      return typeof value === 'number' ? formatNumber(value, LOCALE) : plainText(value)
    case 'money':
      if (typeof value !== 'number') return plainText(value)
      return formatMoney(value, { currency: plainText(currency) || 'USD', unit: 'major', locale: LOCALE })
    case 'date': {
      const date = dateOf(value)
      if (!date) return plainText(value)
      return kitDateText(date, 'date', LOCALE, { month: 'short', day: 'numeric', year: 'numeric' })
    }
    case 'relative': {
      const date = dateOf(value)
      if (!date) return plainText(value)
      dayWords ??= new Intl.RelativeTimeFormat(LOCALE, { numeric: 'auto' })
      // `numeric: 'auto'` makes 1 read "tomorrow" and -1 "yesterday".
      return dayWords.format(calendarDaysBetween(now, date), 'day')
    }
    default:
      throw new Error(`fmt.${format} is not a format`)
  }
}
