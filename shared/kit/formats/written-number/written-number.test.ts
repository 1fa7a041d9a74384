/*
 * Checks how amounts are read, first text by text, then by column, then on computers of different
 * languages. Each text that partsOf gets passes through withDecimalPoints before
 * readWrittenNumber, so a failure may come from either step. The later tables set the computer's
 * language first, because the same sign or digits are read differently from one to another.
 */
import { expect, test } from 'vitest'
import { onComputerIn } from '../../testing/on-computer-in'
import { NO_AMOUNTS, WRITTEN_AMOUNTS } from '../../testing/written-amounts'
import { withDecimalPoints } from '../decimal-sign'
import { currencyOfColumn, currencyOfSign, readWrittenNumber } from '.'

const partsOf = (text: string) => {
  const written = readWrittenNumber(withDecimalPoints([text])[0] ?? '')
  if (!written) return undefined
  const { isBracketed, sign, before, whole, fraction, behind } = written
  // A sign and brackets each make it negative. The fraction brings its own point: "1,234" and ".5"
  // give 1234.5.
  return [Number(`${sign || isBracketed ? '-' : ''}${whole.replaceAll(',', '')}${fraction}`), (before + behind).trim()]
}

test.for(WRITTEN_AMOUNTS)('%j says %d', ([text, number, currency = '']) => {
  const [read, sign = ''] = partsOf(text) ?? []
  // Both sides go through currencyOfSign, so two signs of one currency count as equal; a sign
  // without a code is compared as it is written.
  expect([read, currencyOfSign(String(sign)) ?? sign]).toEqual([number, currencyOfSign(currency) ?? currency])
})

test.for([...NO_AMOUNTS, 'RP2040', 'RS485'])('%j is no number', (text) => expect(partsOf(text)).toBeUndefined())

// Neighbours decide: "601 234 567" stays as it is among telephone numbers, but "123 456 789"
// beside "912" is grouped as a number.
test.for<[string, readonly string[], readonly string[]]>([
  ['phone numbers', ['601 234 567', '512 345 678', ''], ['601 234 567', '512 345 678', '']],
  ['phone numbers of two kinds', ['601 234 567', '+48 22 345 67 89'], ['601 234 567', '+48 22 345 67 89']],
  ['inhabitants', ['37 700 000', '5 400 000'], ['37,700,000', '5,400,000']],
  ['millions among others', ['123 456 789', '912'], ['123,456,789', '912']],
  ['millions with decimals', ['123 456 789,10'], ['123,456,789.10']],
  ['prices without cents', ['1 250:-', '99:-'], ['1,250', '99']],
])('a column of %s', ([, values, read]) => expect(withDecimalPoints(values)).toEqual(read))

test.for([
  ['sv-SE', 'kr.', 'SEK'],
  ['nb-NO', 'kr.', 'NOK'],
  ['da', 'kr.', 'DKK'],
  ['en-US', 'kr.', undefined],
  ['zh-CN', '¥', 'CNY'],
  ['ja', '¥', 'JPY'],
  ['en-US', '¥', 'JPY'],
  ['ar-EG', 'LE', 'EGP'],
  ['ar-EG', 'جنيه', 'EGP'],
  ['fr-MA', 'DH', 'MAD'],
  ['en-ZA', 'R', 'ZAR'],
  ['en-NG', 'N', 'NGN'],
] as const)('on a computer in %s, %j is %s', ([language, sign, code]) => {
  onComputerIn(language)
  expect(currencyOfSign(sign)).toBe(code)
  // A column whose sign has no code here answers the sign itself, as "kr." does in en-US.
  expect(currencyOfColumn([`500 ${sign}`])).toBe(code ?? sign)
})

test.for([
  ['de-CH', '–.80', 0.8],
  ['de-CH', 'Fr. –.80', 0.8],
  ['de-CH', 'CHF -.80', 0.8],
  ['de-CH', 'CHF -0.80', -0.8],
  ['de-CH', '-.80', -0.8],
  ['fr-CH', '–.80', 0.8],
  ['de-DE', '–,80 €', 0.8],
  ['en-US', 'CHF -.80', -0.8],
  ['en-ZA', 'R1 234,50', 1234.5],
  ['en-ZA', '-R 1,234.50', -1234.5],
  ['en-US', 'R 102', undefined],
  ['en-NG', 'N1,250,000.50', 1250000.5],
  ['en-US', 'N 102', undefined],
] as const)('on a computer in %s, %j is %d', ([language, text, number]) => {
  onComputerIn(language)
  expect(partsOf(text)?.[0]).toBe(number)
})
