// Thousands are parted by commas and points, which the decimal sign tells apart, and in many countries by blanks or
// apostrophes, which are read here.

import { typingLocale } from '../format-time/display-settings'
import { withPlainDigits } from './plain-digits'

/** As narrow, as wide and as unbreakable as blanks come. */
const PARTING = String.raw`[ \u00a0\u2007\u2009\u202f'’]`

/** Digits in groups, as in "1 250,00" and "1'250.00". The phone number "22 345 67 89" has none. */
const GROUPED = new RegExp(
  String.raw`(?<!\d(?:[.,:/]|${PARTING})?)[1-9]\d{0,2}(?:${PARTING}\d{3})+(?!${PARTING}?\d)`,
  'g',
)

/** In "12,– €", "CHF 12.--", "99:-", "₹500/-" and "Tshs 500/=" there are no cents. */
const NO_CENTS = /(?<=\d)(?:[.,:/]\p{Pd}{1,2}|\/=)(?!\d)/gu

/** In "–.80", "–,80 €" and "Fr. -.80" there is nothing but cents. */
const ONLY_CENTS = /(?<![\d\p{Pd}]\s?)(?:[–—]|(?<=\p{L}\.?\s?)-)(?=[.,]\d\d(?!\d))/gu

/** Swiss and Germans write prices so. Elsewhere the dash is a minus. */
function dashForNothing(dash: string): string {
  const { language, region } = new Intl.Locale(typingLocale('numbers')).maximize()
  return language === 'de' || region === 'CH' ? '0' : dash
}

/** All that is replaced has a digit and one of these. */
const DASH_OR_PARTING = new RegExp(String.raw`\p{Pd}|${PARTING}`, 'u')

function regrouped(text: string, sign: string): string {
  const plain = withPlainDigits(text)
  if (!/\d/.test(plain) || !DASH_OR_PARTING.test(plain)) return plain
  return plain
    .replace(NO_CENTS, '')
    .replace(ONLY_CENTS, dashForNothing)
    .replace(GROUPED, (digits) => digits.replace(/\D/g, sign))
}

/** The text without the blanks and apostrophes that part thousands, and without the dash in place of cents. */
export const withoutDigitGroups = (text: string): string => regrouped(text, '')

/** The same with commas instead, as English writes thousands. */
export const withCommaGroups = (text: string): string => regrouped(text, ',')

const FEWEST_DIGITS = 8
const digitsOf = (text: string) => text.replace(/\D/g, '')

/**
 * Whether blanks part the digits of phone numbers in a column, as in "601 234 567". Those are written without points and
 * commas, have one length, and don't all end in zeros.
 */
export function arePhoneNumbers(texts: readonly string[]): boolean {
  const numbers = texts.map((text) => withPlainDigits(text).trim()).filter((text) => /\d/.test(text))
  if (!numbers.every((text) => /^\+?[\d\s()/-]+$/.test(text) && digitsOf(text).length >= FEWEST_DIGITS)) return false
  const lengths = numbers.filter((text) => !text.startsWith('+')).map((text) => digitsOf(text).length)
  return new Set(lengths).size <= 1 && !numbers.every((text) => text.endsWith('00'))
}
