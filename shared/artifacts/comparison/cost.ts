import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { currenciesOfSign, isCurrencyCode, SHORT_SIZES, withShortSizes } from '@quendal/kit/written-number'

const AMOUNT = /(\d{1,3}(?:,\d{3})+(?!\d)(?:\.\d+)?|\d+(?:\.\d+)?)(?:(k|lakh|m|crore|bn?)(?![\p{L}\d]))?/iu
const PRICE_LEVEL = /^\$+$/

const FREE = /^(?:free|none|no cost|kostenlos|gratis|gratuite?|grátis|бесплатно|無料|免费|مجاني)$/i

/** A level such as "$$", as opposed to an amount. */
export const isPriceLevel = (value: unknown): boolean => typeof value === 'string' && PRICE_LEVEL.test(value.trim())

/** What it counts, whatever its currency; nothing for a price level or words. */
export function costAmount(value: unknown): number | undefined {
  if (isFiniteNumber(value)) return value
  if (typeof value !== 'string') return undefined
  if (FREE.test(value.trim())) return 0
  const [, digits, size = ''] = AMOUNT.exec(withShortSizes(value)) ?? []
  if (digits === undefined) return undefined
  const multiple = SHORT_SIZES[size.toLowerCase()] ?? 1
  return Number(digits.replaceAll(',', '')) * multiple
}

/** What people write for money that isn't dollars. A dollar sign may have a country, as in "A$" and "HK$". */
const OTHER_MONEY =
  /(?!\$)\p{Sc}|\p{Lu}\$|\b(?:[Ee]uros?|[Pp]ounds?|[Ff]ran(?:cs?|ken)|[Yy]en|[Yy]uan|[Rr]upees?|[Kk]r)\b|zł|руб|円|元|원/u
const ARABIC_WORD = /\p{Script=Arabic}+(?:\.\p{Script=Arabic})?/gu

function namesOtherMoney(words: string): boolean {
  const codes = words.match(/\b[A-Z]{3}\b/g) ?? []
  return (
    OTHER_MONEY.test(words) ||
    codes.some((code) => code !== 'USD' && isCurrencyCode(code)) ||
    (words.match(ARABIC_WORD) ?? []).some((word) => currenciesOfSign(word).length > 0)
  )
}

/** A cost that was given as a bare number: in dollars, unless the criterion's name says what it is in. */
export function amountOfMoney(amount: number, criterion: string): string {
  const digits = Number.isInteger(amount) ? 0 : 2
  const number = amount.toLocaleString('en-US', { minimumFractionDigits: digits, maximumFractionDigits: 20 })
  return namesOtherMoney(criterion) ? number : `$${number}`
}
