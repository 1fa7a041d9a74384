// "1.204" is a little more than one in English, and more than a thousand in German. Only the numbers around it can tell,
// or else how the person's computer writes numbers.

import { minorPerMajor } from './format/money'
import { typingLocale } from './format-time/display-settings'
import { cachedNumberFormat } from './format-time/formatters'
import { currenciesOfSign, currencyOfSign, isCurrencyCode, isOwnCurrency } from './written-number/currencies'
import { arePhoneNumbers, withCommaGroups, withoutDigitGroups } from './written-number/digit-groups'
import { withPlainDigits } from './written-number/plain-digits'

/** Digits with the signs between them. A date such as "12.05.2024" is one run, too, and no number. */
const RUN = /(?:\d+|(?<![\d\p{L}.,])(?=[.,]\d))(?:[.,]\d+)*/gu

/** What a number looks like whose decimal sign is the first one and whose groups have the other. */
const certain = (decimal: string, group: string): RegExp => {
  const groups = String.raw`\d{1,3}(?:[${group}]\d{3})`
  const fraction = String.raw`[${decimal}]\d+`
  return new RegExp(
    String.raw`^(?:${groups}+${fraction}|${groups}{2,}|\d+[${decimal}](?:\d{1,2}|\d{4,})|(?:0|\d{4,})?${fraction})$`,
  )
}
const WITH_COMMA = certain(',', '.')
const WITH_POINT = certain('.', ',')
const GROUPED = /^[1-9]\d{0,2}[.,]\d{3}$/
const HUNDREDS = /^[1-9]\d{2}$/
/** In "1.250,-" and "1.250:-" the point can only part thousands. */
const DASH_FOR_CENTS = /\d[,:]\p{Pd}{1,2}(?!\d)/u
const ANY_WITH_COMMA = /^(?:\d+|\d{1,3}(?:\.\d{3})+)?(?:,\d+)?$/

export type DecimalSign = '.' | ','

const other = (sign: DecimalSign): DecimalSign => (sign === ',' ? '.' : ',')

/** Which of both signs groups digits, where numbers are written as the person's computer writes them. */
const groupSigns = new Map<string, string>()

function askedGroupSigns(locale: string): string {
  const signsOf = (tag: string) => cachedNumberFormat(tag, { numberingSystem: 'latn' }).formatToParts(1_234_567.5)
  const hasDecimalComma = signsOf(locale).some(({ type, value }) => type === 'decimal' && value === ',')
  // The norms of Portugal and Austria have blanks, but people there write points, as others do in their language. Those who
  // write French in Belgium do so, too, as others in their country, and Norwegians as Danes.
  const { language, region } = new Intl.Locale(locale)
  const mainInCountry = region && new Intl.Locale(`und-${region}`).maximize().minimize().baseName
  const alike = ['nb', 'nn', 'no'].includes(language) ? 'da' : language
  const parts = [locale, alike, mainInCountry ?? language].flatMap(signsOf)
  const groupsByPoint = parts.some(({ type, value }) => type === 'group' && value === '.')
  return (hasDecimalComma ? '' : ',') + (hasDecimalComma && groupsByPoint ? '.' : '')
}

/**
 * Whether the sign groups digits on the person's computer. One that it never writes is read as in English: on a French
 * computer neither does.
 */
export function groupsDigits(sign: DecimalSign, locale = typingLocale('numbers')): boolean {
  const signs = groupSigns.get(locale) ?? askedGroupSigns(locale)
  groupSigns.set(locale, signs)
  return signs.includes(sign)
}

/** The decimal sign of a text that could be read either way, such as "1.250". */
export function usualDecimalSign(text: string, locale?: string): DecimalSign {
  const written = text.includes(',') ? ',' : '.'
  return groupsDigits(written, locale) ? other(written) : written
}

/** The number as a person would type it on their computer. Fields read their own texts again. */
export const numberToType = (value: number): string =>
  groupsDigits(',') ? String(value) : String(value).replace('.', ',')

/** The number for a file, which any computer may read: on a German one a column of "1.859" would be thousands. */
export const numberInFile = (value: number): string => String(value).replace(/^-?[1-9]\d{0,2}\.\d{3}$/, '$&0')

interface Evidence {
  /** Nothing where the numbers could be read either way. */
  readonly certain: DecimalSign | undefined
  readonly likely: DecimalSign
  /** Whether commas group digits here, whatever other columns do. */
  readonly isCount?: boolean
}

/** No amount is longer, and a long text has many words. */
const LONGEST_AMOUNT = 100

/** Engines may count hundredths of them, which nobody pays with. */
const WITHOUT_HUNDREDTHS = 'AFN ALL COP HUF IDR IRR LAK LBP MGA MMK PKR SLL SOS SYP YER'.split(' ')

/** What the words of an amount may name, by word: "FCFA" has two currencies, and "12 all" and "5 top" have none. */
function currenciesIn(text: string): readonly (readonly string[])[] {
  const words = text.length > LONGEST_AMOUNT ? [] : (text.match(/[\p{L}\p{Sc}]+(?:[."״]\p{L}+)*/gu) ?? [])
  return words.map((word) => {
    const currency = currencyOfSign(word)
    if (currency !== undefined) return [currency]
    return word === word.toUpperCase() && isCurrencyCode(word) ? [word] : currenciesOfSign(word)
  })
}

/**
 * Whether the text is of money whose amounts have no three decimals, so that the sign before three digits parts thousands. By
 * "12.500 Ft", nobody means twelve and a half forints. Nor does a Czech by "12.500 Kč", while "1.659" may be the price of a litre
 * in euros.
 */
function isOfThousands(text: string, sign: DecimalSign): boolean {
  const isHere = sign === '.' && !groupsDigits(',')
  const isWhole = (currency: string) =>
    minorPerMajor(currency) === 1 || WITHOUT_HUNDREDTHS.includes(currency) || (isHere && isOwnCurrency(currency))
  return currenciesIn(text).some((currencies) => currencies.length > 0 && currencies.every(isWhole))
}

/** In Tunisia and Libya, "12,500" dinars are twelve and a half. */
const hasThousandths = (text: string): boolean =>
  !groupsDigits(',') &&
  currenciesIn(text).some(([currency = '']) => isOwnCurrency(currency) && minorPerMajor(currency) === 1000)

function evidenceIn(values: readonly unknown[]): Evidence {
  let [hasPoints, hasCommas, hasHundreds] = [false, false, false]
  let grouped: string | undefined
  for (const value of values) {
    if (typeof value !== 'string') continue
    hasCommas ||= DASH_FOR_CENTS.test(value)
    for (const run of withoutDigitGroups(value).match(RUN) ?? []) {
      hasPoints ||= WITH_POINT.test(run)
      hasCommas ||= WITH_COMMA.test(run)
      hasHundreds ||= HUNDREDS.test(run)
      if (!GROUPED.test(run)) continue
      grouped ??= run
      hasPoints ||= run.includes(',') && isOfThousands(value, ',')
      hasCommas ||= run.includes('.') ? isOfThousands(value, '.') : hasThousandths(value)
    }
  }
  // A column may hold what several people wrote. None of them decides how the others' numbers are read.
  if (hasPoints !== hasCommas) return hasPoints ? { certain: '.', likely: '.' } : { certain: ',', likely: ',' }
  if (grouped === undefined) return { certain: undefined, likely: '.' }
  // Beside "912", "1.204" continues the count: nobody measures so unevenly. A comma before three digits nearly always
  // groups, also in what a German reads.
  const hasComma = grouped.includes(',')
  const isGroup = hasHundreds || hasComma || groupsDigits('.')
  return { certain: undefined, likely: isGroup && !hasComma ? ',' : '.', isCount: hasHundreds && hasComma }
}

/**
 * The decimal sign of texts that belong together, such as those of a column; nothing where none of them tells. Then it may be
 * the one that is asked for in doubt, unless they are counts, such as "912" and "1,204".
 */
export function decimalSignOf(
  texts: readonly string[],
  inDoubt?: () => DecimalSign | undefined,
): DecimalSign | undefined {
  const { certain, isCount } = evidenceIn(texts)
  return certain ?? (isCount ? undefined : inDoubt?.())
}

/** One number with its currency or unit, as in "2,35 zł netto". "1,4-Dioxane" and "John 3,16" are names, and "04.01." is a day. */
const AMOUNT = /^(?!\d+\.\d+\.$)[^\p{L}\d]*(?:\p{L}{1,3}[^\p{L}\d]+)?\d[\d.,'’\s]*(?!\s*(?:\p{Pd}\p{L}|\p{L}{5}))\D*$/u
const isAmount = (text: string): boolean => text.length <= LONGEST_AMOUNT && AMOUNT.test(withPlainDigits(text).trim())

/** What the amounts of a table say of a column that leaves it open: beside "12,50", a quantity of "1,000" is one. */
export function decimalSignAmong(columns: readonly (readonly string[])[]): DecimalSign | undefined {
  const signs = columns.map((texts) => decimalSignOf(texts.filter(isAmount)))
  return signs.includes(',') && !signs.includes('.') ? ',' : undefined
}

const swapped = (run: string): string =>
  ANY_WITH_COMMA.test(run) ? run.replace(/[.,]/g, (sign) => other(sign as DecimalSign)) : run

/** A text whose numbers have decimal commas, as English writes them: "1 250,50" is "1,250.50". */
export const withPointsForCommas = (text: string): string =>
  withCommaGroups(withPlainDigits(text).replace(RUN, swapped))

interface DecimalSignOptions {
  /** The decimal sign of a column that leaves it open. By default the likelier one. */
  readonly inDoubt?: DecimalSign | undefined
}

/**
 * The values of a column with their numbers as English writes them, with decimal points and commas between thousands. They
 * are the same list where they have these already.
 */
export function withDecimalPoints<Value>(
  values: readonly Value[],
  { inDoubt }: DecimalSignOptions = {},
): readonly (Value | string)[] {
  if (arePhoneNumbers(values.filter((value) => typeof value === 'string'))) return values
  const { certain, likely, isCount } = evidenceIn(values)
  const sign = certain ?? (isCount ? undefined : inDoubt) ?? likely
  const inEnglish = sign === ',' ? withPointsForCommas : withCommaGroups
  const written = values.map((value) => (typeof value === 'string' ? inEnglish(value) : value))
  return written.every((value, place) => value === values[place]) ? values : written
}
