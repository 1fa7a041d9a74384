import { typingLocale } from '../format-time/display-settings'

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
  MXN: 'MX$',
  TWD: 'NT$',
  BRL: 'R$',
  EUR: '€ eur euro euros',
  GBP: '£ gbp',
  JPY: '¥ 円',
  CNY: 'CN¥ ¥ 元',
  KRW: '₩ 원',
  ILS: '₪',
  NGN: '₦',
  PHP: '₱',
  VND: '₫',
  THB: '฿',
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
  NPR: 'rs',
  MUR: 'rs',
  IDR: 'rp',
}

const CODES: ReadonlyMap<string, readonly string[]> = (() => {
  const codes = new Map<string, string[]>()
  for (const [code, signs] of Object.entries(WRITTEN))
    for (const sign of signs.split(' ')) codes.set(sign, [...(codes.get(sign) ?? []), code])
  return codes
})()

/** The codes of all currencies that are written so: "kr" or "kr." has four, and a word that is none has none. */
export function currenciesOfSign(sign: string): readonly string[] {
  const word = sign.replace(/\.$/, '')
  return CODES.get(word) ?? CODES.get(word.toLowerCase()) ?? []
}

/**
 * The code of the currency that is written so. Of several it is that of the person's country. Elsewhere "¥" is the yen, and
 * a word such as "kr" says nothing.
 */
export function currencyOfSign(sign: string): string | undefined {
  const [first, ...others] = currenciesOfSign(sign)
  if (first === undefined || others.length === 0) return first
  // Codes of currencies begin with those of their countries.
  const { region } = new Intl.Locale(typingLocale('numbers')).maximize()
  const own = region && others.concat(first).find((code) => code.startsWith(region))
  return own ?? (/\p{Sc}/u.test(sign) ? first : undefined)
}

let known: ReadonlySet<string> | undefined
/** Whether it is the code of a currency, in whatever case. */
export function isCurrencyCode(word: string): boolean {
  known ??= new Set(Intl.supportedValuesOf('currency'))
  return known.has(word.toUpperCase())
}
