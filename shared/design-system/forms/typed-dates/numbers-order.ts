import { type DateOrder, dateOrderOf, typingLocale } from '@quendal/kit/format-time'

/**
 * Canadians and South Africans who write English put only whole years first. Others there, and Swedes, write "26-12-30", but also
 * "30/12/26".
 */
const putsShortYearFirst = (locale: string, sign: string) =>
  !/^en/.test(locale) && !(/^(?:af|fr|sv)/.test(locale) && /[/.]/.test(sign))

/** The order in which a day's three numbers are meant, between which the sign stands. */
export function orderOfNumbers(
  [first, , last]: readonly [string, string, string],
  sign: string,
  locale: string = typingLocale('days'),
): DateOrder {
  if (first.length === 4) return 'ymd'
  const order = dateOrderOf(locale)
  if (order !== 'ymd') return order
  if (first.length === 2 && last.length <= 2 && putsShortYearFirst(locale, sign)) return order
  // With the year last, day and month stand as beside a month's name: "31 Dec 2026" in South Africa, "Dec 31, 2026" in Canada.
  return dateOrderOf(locale, 'short') === 'dmy' ? 'dmy' : 'mdy'
}
