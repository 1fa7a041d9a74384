import { foldDigits } from '@quendal/kit/fold-digits'

/** As in "2026年12月31日", "12月31日" and "2026년 12월 31일". An emperor's years have fewer digits, and are no such date. */
const EAST_ASIAN_DAY = /(?:(\d{4}) ?[年년] ?)?(\d{1,2}) ?([月월]) ?(\d{1,2}) ?[日号號일]/gu
/** As in "14時30分". */
const EAST_ASIAN_TIME = /(\d{1,2}) ?[時时点點시](?: ?(\d{1,2}) ?[分분])?/gu

const OTHER_DIGIT = /(?![\d０-９])\p{Nd}/u
const GREGORIAN_YEAR = /(?<!\d)(?:1[5-9]|2[0-3])\d\d(?!\d)/

/** A time in the digits and signs that English keyboards have. */
export const plainTime = (text: string): string =>
  foldDigits(text)
    .replace(/\p{Cf}/gu, '')
    .replace(EAST_ASIAN_TIME, (_, hours, minutes = '00') => `${hours}:${minutes.padStart(2, '0')}`)

/**
 * The same for a date, parted by blanks: "２０２６年１２月３１日" is "2026 12月 31". A year in Persian or Thai digits is
 * often one of another calendar: such a text stays as it is, which nobody reads as a day.
 */
export function plainDate(text: string): string {
  const plain = plainTime(text)
  if (OTHER_DIGIT.test(text) && !GREGORIAN_YEAR.test(plain)) return text
  return plain.replace(EAST_ASIAN_DAY, (_, year = '', month, sign, day) => `${year} ${month}${sign} ${day} `).trim()
}
