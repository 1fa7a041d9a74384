import { plainDate } from '@quendal/design-system/typed-dates'
import { isNumbering } from '@quendal/design-system/written-dates'
import { distinctWords } from '@quendal/kit/any-case'
import { withDecimalPoints, withPointsForCommas } from '@quendal/kit/decimal-sign'
import { currencyOfNumber, isWrittenPercent, readWrittenNumber, type WrittenNumber } from '@quendal/kit/written-number'
import { withCommaGroups } from '@quendal/kit/written-number/digit-groups'
import { withPlainDigits } from '@quendal/kit/written-number/plain-digits'
import { COLUMN_KINDS } from '@quendal/records/field-kinds'
import { looksLikeDate, readDateColumn } from '../typed-values'

/** Values never tell that a column may hold several choices at once. */
export const COLUMN_GUESS_TYPES = COLUMN_KINDS.filter((kind) => kind !== 'multi_select')

export type ColumnGuessType = (typeof COLUMN_GUESS_TYPES)[number]

/** What kind of field should hold a column. */
export interface ColumnGuess {
  readonly type: ColumnGuessType
  /** The sign of the currency. */
  readonly unit?: string
  readonly kind?: 'date' | 'datetime'
  /** The choices. */
  readonly options?: readonly string[]
}

const YES = 'yes true y ✓ ✔ checked done'.split(' ')
const NO = 'no false n ✗ ✘ unchecked'.split(' ')
const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/
const PHONE = /^\+?[\d\s().-]{7,20}$/
/** They are written with the same signs as phone numbers. */
const NO_PHONE = new RegExp(
  [
    // A date, also one that there is not.
    String.raw`^\d{4}([-./])\d{1,2}\1\d{1,2}$`,
    String.raw`^\d{1,2}([-./])\d{1,2}\2\d{2,4}$`,
    // A span of years.
    String.raw`^(?:1\d|20)\d\d ?- ?(?:1\d|20)\d\d$`,
    // An address in a network.
    String.raw`^\d{1,3}(?:\.\d{1,3}){3}$`,
    // A barcode.
    String.raw`^[1-9]\d{12}$`,
    // An ISBN.
    String.raw`^97[89][- ]?\d{10}$`,
    String.raw`^(?:97[89][- ])?\d{1,5}([- ])\d{1,7}\3\d{1,7}\3\d$`,
  ].join('|'),
)
const MOST_DIGITS = 15
const LONG_TEXT = 120
const LONGEST_VALUE = 2000

const digitsIn = (text: string) => text.replace(/\D/g, '').length

/** Postcodes lose their zeros as numbers, and long order numbers their last digits. */
export function keepsItsDigits(written: string): boolean {
  const text = withPlainDigits(written)
  if (/^\D*0\d/.test(text)) return false
  if (digitsIn(text) <= MOST_DIGITS) return true
  const digits = text.replace(/[^\d.]/g, '')
  const stored = String(Number(digits))
  return digits.startsWith(stored) && /^\.?0*$/.test(digits.slice(stored.length))
}

/**
 * "9.2" and "12.10", as days or versions: October 12 would become January. Prices have other parts, too, or all as many digits.
 */
const areDaysOrVersions = (values: readonly string[]): boolean =>
  values.every((value) => /^\d{1,2}\.(?:[1-9]|1[0-2])$/.test(value)) &&
  [/\.\d$/, /\.10$/].every((end) => values.some((value) => end.test(value)))

/**
 * Codes like "+49" would lose their plus as numbers. Beside "-2" or "3.5" a plus is a sign. Barcodes, and phone numbers without
 * blanks, have many digits and one length: they would be shown with commas. Round ones are amounts, as in rupiah.
 */
export const areCodes = (values: readonly string[]): boolean => {
  const filled = values.map((value) => withPlainDigits(value).trim()).filter(Boolean)
  // Spanish and Polish phone numbers have nine.
  const isLongCode = (value: string) => /^(?:\d{10,}|[6-9]\d{8})$/.test(value) && value.length === filled[0]?.length
  if (filled.every((value) => value.endsWith('000'))) return false
  return filled.every((value) => /^\+\d+$/.test(value)) || filled.every(isLongCode) || areDaysOrVersions(filled)
}

export const readsAsLongText = (text: string): boolean => text.length > LONG_TEXT || text.includes('\n')

export const isEmailAddress = (text: string): boolean => EMAIL.test(text)
export const isWebAddress = (text: string): boolean => /^https?:\/\/\S+$/i.test(text)
export function isPhoneNumber(written: string): boolean {
  const text = withPlainDigits(written)
  return PHONE.test(text) && !NO_PHONE.test(text) && digitsIn(text) >= 7 && digitsIn(text) <= MOST_DIGITS
}

const MOST_CHOICES = 12

function choicesIn(values: readonly string[]): string[] | undefined {
  const written = new Set(values)
  const choices: string[] = []
  for (const value of distinctWords(written)) {
    choices.push(value)
    if (choices.length > MOST_CHOICES) return undefined
  }
  if (values.length < 3 || [...written].some((value) => value.length > 40 || value.split(/\s+/).length > 5))
    return undefined
  const wordy = values.filter((value) => !/\d/.test(value))
  return choices.length < values.length && 2 * wordy.length >= values.length ? choices : undefined
}

/** Whether the text is a number in some country. `withDecimalPoints` gives it in one of these ways. */
const mayBeNumber = (text: string): boolean =>
  [text, withCommaGroups(text), withPointsForCommas(text)].some((written) => readWrittenNumber(written) !== undefined)

/** How many values are looked at before all are read as numbers, which takes long. */
const FIRST_LOOK = 20

export function guessColumnType(column: readonly string[], header = ''): ColumnGuess {
  const filled = column.map((value) => value.trim()).filter(Boolean)
  if (filled.length === 0) return { type: 'text' }
  // A column of 50,000 rows may say "Open" in most of them.
  const values = [...new Set(filled)]
  const every = (fits: (value: string) => boolean) =>
    values.every((value) => value.length <= LONGEST_VALUE && fits(value))

  const isYes = (value: string) => YES.includes(value.toLowerCase())
  if (values.some(isYes) && every((value) => isYes(value) || NO.includes(value.toLowerCase())))
    return { type: 'checkbox' }
  // The numbers will be stored, and nobody sees the texts again: no guess is taken.
  const numbers = values.slice(0, FIRST_LOOK).every(mayBeNumber)
    ? withDecimalPoints(values, { inDoubt: '.' }).map(readWrittenNumber)
    : [undefined]
  const all = (fits: (number: WrittenNumber) => boolean) =>
    numbers.every((number) => number && !number.short && fits(number))
  const isKept = ({ whole, fraction }: WrittenNumber) => keepsItsDigits(whole + fraction)
  const isPlain = ({ before, behind }: WrittenNumber) => before + behind === ''
  // "(1)" counts notes, and "(12.50)" is a loss.
  const isNoNote = ({ isBracketed, fraction }: WrittenNumber) => !isBracketed || fraction !== ''
  if (all((one) => isPlain(one) && isNoNote(one) && isKept(one)) && !areCodes(values)) return { type: 'number' }
  const unit = numbers[0] && currencyOfNumber(numbers[0])
  if (unit && all((one) => currencyOfNumber(one) === unit && isKept(one))) return { type: 'currency', unit }
  if (all(isWrittenPercent)) return { type: 'percent' }
  if (!isNumbering(header) && every(looksLikeDate) && readDateColumn(values).unread.length === 0) {
    return { type: 'datetime', kind: values.some((value) => /\d:\d/.test(plainDate(value))) ? 'datetime' : 'date' }
  }
  if (every(isEmailAddress)) return { type: 'email' }
  if (every(isWebAddress)) return { type: 'url' }
  if (every(isPhoneNumber)) return { type: 'phone' }
  if (values.some(readsAsLongText)) return { type: 'long_text' }
  const options = choicesIn(filled)
  return options ? { type: 'select', options } : { type: 'text' }
}
