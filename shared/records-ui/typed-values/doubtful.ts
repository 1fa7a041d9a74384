// Values that say something else elsewhere. Whoever stores many at once is told how they are read.
import { formatDay } from '@quendal/design-system/typed-dates'
import type { DateColumn } from '@quendal/design-system/written-dates'
import { decimalSignOf, groupsDigits, numberToType } from '@quendal/kit/decimal-sign'
import { inQuotes } from '@quendal/kit/text-direction'
import { withPlainDigits } from '@quendal/kit/written-number/plain-digits'
import { readTypedNumber } from './typed-number'

const THREE_DECIMALS = /\d[.,]\d{3}(?!\d)/
const DAY_OR_MONTH = /^\s*(0?[1-9]|1[0-2])[/.-] ?(0?[1-9]|1[0-2])[/.-]/

/** As in "“1.250” is read as 1250, not as 1,25."; nothing where the column leaves no doubt. */
export function doubtfulNumber(
  texts: readonly string[],
  read: (text: string) => number | undefined,
): string | undefined {
  const text = texts.find((one) => THREE_DECIMALS.test(withPlainDigits(one)))
  if (text === undefined || decimalSignOf(texts)) return undefined
  const number = read(text)
  // Where commas part thousands, nobody thinks of anything else.
  const isUsual = withPlainDigits(text).includes(',') && groupsDigits(',')
  if (isUsual && number === readTypedNumber(text, { decimalSign: '.' })) return undefined
  const other = (['.', ','] as const)
    .map((decimalSign) => readTypedNumber(text, { decimalSign }))
    .find((reading) => reading !== number)
  if (number === undefined || other === undefined) return undefined
  // Without groups, which would themselves be read in two ways.
  return `${inQuotes(text.trim())} is read as ${numberToType(number)}, not as ${numberToType(other)}.`
}

/** As in "“3/4/2026” is read as Apr 3, 2026." */
export function doubtfulDate({ readings }: DateColumn): string | undefined {
  for (const [text, value] of readings) {
    const [, one, other] = DAY_OR_MONTH.exec(text) ?? []
    // A moment is another day elsewhere, and its text has to be read anew.
    if (one && Number(one) !== Number(other) && value.length === 10)
      return `${inQuotes(text.trim())} is read as ${formatDay(value)}.`
  }
  return undefined
}
