import { isFiniteNumber } from '@quendal/kit/unknown-value'

const AMOUNT =
  /(\d{1,3}(?:,\d{3})+(?!\d)(?:\.\d+)?|\d+(?:\.\d+)?)(?:(k|m|bn?)(?![\p{L}\d])|\s?(thousand|million|billion)(?!\p{L}))?/iu
const MULTIPLES: Readonly<Record<string, number>> = { k: 1e3, t: 1e3, m: 1e6, b: 1e9 }
const PRICE_LEVEL = /^\$+$/

const FREE = /^(?:free|none|no cost|kostenlos|gratis|gratuite?|grátis|бесплатно|無料|免费|مجاني)$/i

/** A level such as "$$", as opposed to an amount. */
export const isPriceLevel = (value: unknown): boolean => typeof value === 'string' && PRICE_LEVEL.test(value.trim())

/** What it counts, whatever its currency; nothing for a price level or words. */
export function costAmount(value: unknown): number | undefined {
  if (isFiniteNumber(value)) return value
  if (typeof value !== 'string') return undefined
  if (FREE.test(value.trim())) return 0
  const [, digits, letter, word] = AMOUNT.exec(value) ?? []
  if (digits === undefined) return undefined
  const multiple = MULTIPLES[(letter ?? word ?? '').charAt(0).toLowerCase()] ?? 1
  return Number(digits.replaceAll(',', '')) * multiple
}

/** A cost that was given as a bare number. */
export const inDollars = (amount: number): string =>
  `$${amount.toLocaleString('en-US', { minimumFractionDigits: Number.isInteger(amount) ? 0 : 2, maximumFractionDigits: 20 })}`
