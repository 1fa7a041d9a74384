import { typingLocale } from '../format-time/display-settings'
import { cachedNumberFormat } from '../format-time/formatters'

/**
 * How people write currencies beside amounts. Words stand in small letters where any case will do: "Ft" is no "ft". What
 * several countries write alike stands beside each of their currencies.
 */
const WRITTEN: Readonly<Record<string, string>> = {
  USD: '$ US$ usd',
  CAD: 'C$ CA$',
  AUD: 'A$',
  NZD: 'NZ$',
  HKD: 'HK$',
  SGD: 'S$',
  DOP: 'RD$',
  MXN: 'MX$',
  TWD: 'NT$',
  BRL: 'R$',
  EUR: '€ eur euro euros',
  GBP: '£ gbp',
  JPY: '¥ 円',
  CNY: 'CN¥ ¥ 元',
  KRW: '₩ 원',
  ILS: '₪ ש"ח ש״ח שח NIS',
  NGN: '₦',
  PHP: '₱ php',
  VND: '₫ đ vnđ đồng',
  THB: '฿ บาท',
  PLN: 'zł pln',
  CZK: 'kč czk',
  HUF: 'Ft huf',
  CHF: 'fr sfr chf',
  SEK: 'kr sek',
  NOK: 'kr nok',
  DKK: 'kr dkk',
  ISK: 'kr',
  RON: 'lei',
  MDL: 'lei',
  BGN: 'лв',
  RUB: '₽ руб',
  UAH: '₴ грн',
  TRY: '₺ tl',
  INR: '₹ rs',
  PKR: 'rs',
  LKR: 'rs',
  NPR: 'rs रू',
  MUR: 'rs',
  IDR: 'rp',
  EGP: 'E£ L.E ج.م جنيه',
  SDG: 'ج.س جنيه',
  SAR: 'ر.س ريال',
  QAR: 'ر.ق ريال',
  OMR: 'ر.ع ريال',
  YER: 'ر.ي ريال',
  IRR: 'ریال ريال',
  // Ten rials. It has no code of its own, but Iranian shops use this one.
  IRT: 'تومان irt',
  AED: 'د.إ درهم',
  MAD: 'د.م درهم',
  KWD: 'د.ك دينار',
  BHD: 'د.ب دينار',
  JOD: 'د.أ دينار',
  IQD: 'د.ع دينار',
  TND: 'د.ت دينار',
  DZD: 'د.ج دينار',
  LYD: 'د.ل دينار',
  LBP: 'ل.ل ليرة',
  SYP: 'ل.س ليرة',
  // In West and in Central Africa.
  XOF: 'fcfa cfa',
  XAF: 'fcfa cfa',
  KES: 'ksh kshs',
  TZS: 'tsh tshs',
  BDT: '৳ tk taka টাকা',
  KZT: '₸ тг',
  RSD: 'din дин',
  BOB: 'Bs',
  VES: 'Bs',
}

/**
 * What is money only where people pay with it. Germans write "12 LE" for lessons, and "12 dH" for hard water, and "R 12" is money
 * to South Africans and a road or a room to others. Few keyboards have a "₦", so most Nigerians write "N".
 */
const WRITTEN_AT_HOME: Readonly<Record<string, string>> = {
  EGP: 'LE',
  AED: 'dh dhs',
  MAD: 'dh dhs',
  NGN: 'N',
  PHP: 'P',
  ZAR: 'R',
}

function codesBySign(written: Readonly<Record<string, string>>): ReadonlyMap<string, readonly string[]> {
  const codes = new Map<string, string[]>()
  for (const [code, signs] of Object.entries(written))
    for (const sign of signs.split(' ')) codes.set(sign, [...(codes.get(sign) ?? []), code])
  return codes
}

const CODES = codesBySign(WRITTEN)
const CODES_AT_HOME = codesBySign(WRITTEN_AT_HOME)
/** By locale. */
const codesHere = new Map<string, ReadonlyMap<string, readonly string[]>>()

/** By locale. Asking for it takes longer than reading an amount. */
const regions = new Map<string, string | undefined>()

/** Tells of a code whether people pay with it in the country whose numbers the person's computer writes. */
function ownCurrencies(): (code: string) => boolean {
  const locale = typingLocale('numbers')
  const region = regions.get(locale) ?? new Intl.Locale(locale).maximize().region
  regions.set(locale, region)
  // Codes of currencies begin with those of their countries.
  return (code) => region !== undefined && code.startsWith(region)
}

export const isOwnCurrency = (code: string): boolean => ownCurrencies()(code)

/** What the country's money is called there: "RM" in Malaysia, "S/" in Peru. Elsewhere, "KM" and "Q" are no money. */
function codesOfOwnSigns(): ReadonlyMap<string, readonly string[]> {
  const locale = typingLocale('numbers')
  const before = codesHere.get(locale)
  if (before) return before
  const signOf = (currency: string) =>
    cachedNumberFormat(locale, { style: 'currency', currency })
      .formatToParts(1)
      .find(({ type }) => type === 'currency')?.value
  const written = Intl.supportedValuesOf('currency')
    .filter(ownCurrencies())
    .map((code) => [code, withoutPoint(signOf(code) ?? code)])
  const codes = codesBySign(Object.fromEntries(written))
  codesHere.set(locale, codes)
  return codes
}

/** Whether the country's own money is written so right at the digits, as in "RM1,250". "MYR1250" is a name of something. */
export const isOwnSign = (word: string): boolean => codesOfOwnSigns().has(word) && !isCurrencyCode(word)

const withoutPoint = (sign: string) => sign.replace(/\s/g, '').replace(/\.$/, '')

/** The codes of all currencies that are written so: "kr" or "kr." has four, and a word that is none has none. */
export function currenciesOfSign(sign: string): readonly string[] {
  const word = withoutPoint(sign)
  const codesIn = (codes: typeof CODES) => codes.get(word) ?? codes.get(word.toLowerCase())
  return codesIn(CODES) ?? codesIn(CODES_AT_HOME)?.filter(ownCurrencies()) ?? codesOfOwnSigns().get(word) ?? []
}

/**
 * The code of the currency that is written so. Of several it is that of the person's country. Elsewhere "¥" is the yen, and
 * a word such as "kr" says nothing.
 */
export function currencyOfSign(sign: string): string | undefined {
  const [first, ...others] = currenciesOfSign(sign)
  if (first === undefined || others.length === 0) return first
  return others.concat(first).find(ownCurrencies()) ?? (/\p{Sc}/u.test(sign) ? first : undefined)
}

let known: ReadonlySet<string> | undefined
/** Whether it is the code of a currency, in whatever case. */
export function isCurrencyCode(word: string): boolean {
  known ??= new Set(Intl.supportedValuesOf('currency'))
  return known.has(word.toUpperCase())
}
