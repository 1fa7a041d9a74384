import { isFiniteNumber } from '@quendal/kit/unknown-value'

const AMOUNT =
  /(\d{1,3}(?:,\d{3})+(?!\d)(?:\.\d+)?|\d+(?:\.\d+)?)(?:(k|m|bn?)(?![\p{L}\d])|\s?(thousand|million|billion)(?!\p{L}))?/iu
const MULTIPLES: Readonly<Record<string, number>> = { k: 1e3, t: 1e3, m: 1e6, b: 1e9 }
const PRICE_LEVEL = /^\$+$/

/** A sign, a code or a word of any currency but the dollar of the United States. */
const OTHER_CURRENCY =
  /(?!\$)\p{Sc}|(?<!U)(?<!US)[A-Z]\$|\b(?!USD)[A-Z]{3}\b|(?<!\p{L})(?:kr|zł|Kč|Ft|Fr|лв|руб)(?!\p{L})/u

const WORDS: Readonly<Record<string, number | string>> = {
  free: 0,
  none: 0,
  'no cost': 0,
  cheap: '$',
  low: '$',
  inexpensive: '$',
  moderate: '$$',
  medium: '$$',
  average: '$$',
  expensive: '$$$',
  high: '$$$',
  premium: '$$$',
}

/** A level such as "$$", as opposed to an amount. */
export const isPriceLevel = (value: unknown): boolean => typeof value === 'string' && PRICE_LEVEL.test(value.trim())

/** The first amount in the text, and whether a letter or word says how many times it counts, as in "$3k". */
function amountIn(text: string): { readonly value: number; readonly isMultiple: boolean } | undefined {
  const [, digits, letter, word] = AMOUNT.exec(text) ?? []
  if (digits === undefined) return undefined
  const multiple = MULTIPLES[(letter ?? word ?? '').charAt(0).toLowerCase()]
  return { value: Number(digits.replaceAll(',', '')) * (multiple ?? 1), isMultiple: multiple !== undefined }
}

/**
 * What a cost shows: an amount in dollars, a price level or a text. An amount in another currency, or one such as "$3k",
 * stays as written.
 */
export function coerceCost(text: string): number | string {
  if (isPriceLevel(text)) return text.trim()
  const amount = amountIn(text)
  if (amount) return amount.isMultiple || OTHER_CURRENCY.test(text) ? text : amount.value
  const word = text.trim().toLowerCase()
  return Object.hasOwn(WORDS, word) ? (WORDS[word] ?? text) : text
}

/** What it counts, whatever its currency; nothing for a price level or words. */
export function costAmount(value: unknown): number | undefined {
  if (isFiniteNumber(value)) return value
  return typeof value === 'string' ? amountIn(value)?.value : undefined
}
