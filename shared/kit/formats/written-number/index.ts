// What a text says that is one number, as cells of tables are: "−12%", "1,250.50 zł", "$3.5bn" or "(12.50)" for a loss.
// It takes numbers as English writes them, which `withDecimalPoints` makes of those of other countries.
import { withDecimalPoints } from '../decimal-sign'
import { currenciesOfSign, currencyOfSign, isCurrencyCode, isOwnCurrency, isOwnSign } from './currencies'
import { sizeNamed } from './sizes'

export { currenciesOfSign, currencyOfSign, isCurrencyCode } from './currencies'

/** The parts of the text. Those that it doesn't have are empty. */
export interface WrittenNumber {
  readonly isBracketed: boolean
  /** It may stand on either side of the currency. */
  readonly sign: string
  /** The currency or a Turkish percent sign, with the blank that parts it from the digits. */
  readonly before: string
  /** With commas between thousands. */
  readonly whole: string
  /** With its point. */
  readonly fraction: string
  /** "k", "lakh", "m", "crore", "bn", "b" or "t" for thousands and more, in whatever language. */
  readonly short: string
  /** The currency or the percent sign, with the blank that parts it from the digits. */
  readonly behind: string
}

/** Indians group digits by two: "12,34,567". */
const WHOLE = String.raw`\d{1,3}(?:,\d{3})+|\d{1,2}(?:,\d{2})+,\d{3}|\d+`
const MONEY_SIGN = String.raw`\p{L}{0,3}\p{Sc}`
/** As in "Rp1,250", "RM1,250" and "S/1,250". */
const MONEY_PREFIX = String.raw`\p{L}{1,3}|\p{Lu}\/\.?`
/** Arabic and Hebrew shorten them to their initials: "ج.م" and 'ש"ח'. */
const MONEY_WORD = String.raw`(?:\p{L}[\p{L}\p{M}]{0,4}|\p{L}[."״]\p{L}|F\sCFA|\p{Lu}\/)`
/** How Ukrainians, Russians, Poles, Czechs, Germans and others shorten thousands, millions and milliards, and English does. */
const SHORT_WORDS: Readonly<Record<string, string>> = {
  ...{ тис: 'k', тыс: 'k', tys: 'k', tis: 'k', tsd: 'k', млн: 'm', mln: 'm', mio: 'm' },
  ...{ млрд: 'bn', mld: 'bn', mrd: 'bn' },
}
const SHORT = [
  String.raw`(?:${Object.keys(SHORT_WORDS)
    .flatMap((word) => [word, word.charAt(0).toUpperCase() + word.slice(1)])
    .join('|')})\.?`,
  // Milliards in French, as in "2,3 Md€" and, in Quebec, "2,3 G$".
  String.raw`Md|G(?=\s*\p{Sc})`,
  '[Bb][Nn]|[KMBTkmbt]|lakh|crore',
].join('|')

function inEnglish(written: string): string {
  const short = written.toLowerCase().replace('.', '')
  return /^(?:md|g)$/.test(short) ? 'bn' : (SHORT_WORDS[short] ?? short)
}

const NUMBER = new RegExp(
  [
    String.raw`^(?<outerSign>[-+−]?)\s?`,
    // "CAD-1001" and "CAD1001" are names of things.
    String.raw`(?<before>(?:${MONEY_SIGN}\s*|${MONEY_WORD}(?:\.\s*|\s+)|${MONEY_PREFIX}|%\s*)?)(?<innerSign>[-+−]?)`,
    String.raw`(?<whole>(?:${WHOLE})?)(?<fraction>(?:\.\d+)?)`,
    String.raw`(?:\s*(?<short>${SHORT})(?!\p{L}))?`,
    String.raw`(?<behind>(?:\s*(?:${MONEY_SIGN}|${MONEY_WORD}\.?|%))?)$`,
  ].join(''),
  'u',
)

/** How much a number is multiplied by that is written with one of these. */
export const SHORT_SIZES: Readonly<Record<string, number>> = {
  ...{ k: 1e3, lakh: 1e5, m: 1e6, crore: 1e7 },
  ...{ b: 1e9, bn: 1e9, t: 1e12 },
}
/** The last one of a size counts: milliards are "bn". */
const SHORT_BY_SIZE = new Map(Object.entries(SHORT_SIZES).map(([short, size]) => [size, short]))
/** Two words, as in "2,5 mil millones", or one. */
const BEHIND_DIGITS = [
  /(?<=\d)(\s?)(\p{L}[\p{L}\p{M}]*\s\p{L}[\p{L}\p{M}]*)\.?/u,
  /(?<=\d)(\s?)(\p{L}[\p{L}\p{M}]*)\.?/u,
]

/**
 * The text with "m" in place of "million", "milhões" or "mi". English answers are read everywhere: only apart from the digits,
 * and beside liras, is "B" a thousand, as in Turkish.
 */
export function withShortSizes(text: string): string {
  if (!/\d\s?\p{L}/u.test(text)) return text
  for (const pattern of BEHIND_DIGITS) {
    const [, blank, word = ''] = pattern.exec(text) ?? []
    if (sizeNamed(word, true) === undefined) continue
    const money = (text.match(/[\p{L}\p{Sc}.]+/gu) ?? []).filter((one) => one !== word && isCurrency(one))
    const isOwn = money.some((sign) => isOwnCurrency(currencyOfSign(sign) ?? sign))
    const short = SHORT_BY_SIZE.get(sizeNamed(word, money.length > 0) ?? 0)
    if (short && (!/^[kmbt]$/i.test(word) || (blank && isOwn))) return text.replace(pattern, short)
  }
  return text
}

const isCurrency = (word: string): boolean =>
  /\p{Sc}/u.test(word) ||
  currenciesOfSign(word).length > 0 ||
  // "12 top" and "5 all" are no amounts.
  (word === word.toUpperCase() && isCurrencyCode(word))

/**
 * Nairas, rands, rupiahs and rupees stand right at the digits, too. In capitals they are names of things: "RS485". So are "Q1" in
 * Guatemala and "F3" in France.
 */
const isMoneyPrefix = (word: string, digits: string): boolean =>
  /^(?:N|R[ps]?)$/.test(word) || (isOwnSign(word) && (word.length > 1 || /[,.]/.test(digits)))

/** The currency stands inside the brackets or, as spreadsheets copy it, outside: "€ (12.50)". */
const BRACKETED = /^([^\d()\p{Pd}−]*)\(([^()]*)\)([^\d()\p{Pd}−]*)$/u

/** The text of a number without the brackets in which accountants write a loss. */
export function withoutBrackets(text: string): { readonly inner: string; readonly isBracketed: boolean } {
  return { inner: text.replace(BRACKETED, '$1$2$3').trim(), isBracketed: BRACKETED.test(text) }
}

/** No number is longer, and the pattern could take long over a longer text. */
const LONGEST = 100

export function readWrittenNumber(text: string): WrittenNumber | undefined {
  const trimmed = text.trim()
  if (trimmed.length > LONGEST) return undefined
  const { inner, isBracketed } = withoutBrackets(trimmed)
  const parts = NUMBER.exec(withShortSizes(inner))?.groups
  if (!parts) return undefined
  const { outerSign = '', before = '', innerSign = '', whole = '', fraction = '', short = '', behind = '' } = parts
  if (whole + fraction === '' || (outerSign && innerSign) || (before + behind).split('%').length > 2) return undefined
  if (/^\p{L}+$/u.test(before) && !isMoneyPrefix(before, whole + fraction)) return undefined
  const words = [before, behind].map((word) => word.trim()).filter((word) => word !== '' && word !== '%')
  if (!words.every(isCurrency)) return undefined
  return { isBracketed, sign: outerSign || innerSign, before, whole, fraction, short: inEnglish(short), behind }
}

export const isWrittenPercent = ({ before, behind }: WrittenNumber): boolean => (before + behind).includes('%')

/** The currency of a number, by its sign where that is enough, else by its code. */
export function currencyOfNumber({ before, behind }: WrittenNumber): string | undefined {
  const [word, ...others] = [before.trim(), behind.trim()].filter(Boolean)
  if (word === undefined || word === '%' || others.length > 0) return undefined
  const isClear = /\p{Sc}/u.test(word) && currenciesOfSign(word).length < 2
  return isClear ? word : (currencyOfSign(word) ?? word)
}

/** The currency of a column of money: the first that one of its values names. */
export function currencyOfColumn(column: readonly string[]): string | undefined {
  for (const value of withDecimalPoints(column)) {
    const written = readWrittenNumber(value)
    const currency = written && currencyOfNumber(written)
    if (currency) return currency
  }
  return undefined
}
