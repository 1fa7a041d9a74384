// Numbers that keep the digits they were written with, such as an id of twenty digits.

declare const rawNumber: unique symbol

/** A number in its own digits, as the engine's `JSON.rawJSON` holds it. */
export interface ExactNumber {
  readonly rawJSON: string
  readonly [rawNumber]: true
}

/** The language's own declarations don't know these yet. */
const engine = JSON as unknown as {
  rawJSON(text: string): ExactNumber
  isRawJSON(value: unknown): value is ExactNumber
}

export const isExactNumber = (value: unknown): value is ExactNumber => engine.isRawJSON(value)

export const exactNumber = (digits: string): ExactNumber => engine.rawJSON(digits)

const SURE_TO_FIT = 15

/** Whether the engine's own value is the one that was written, as it is for all but some numbers. */
export function fitsDouble(digits: string): boolean {
  if (digits.length <= SURE_TO_FIT && !/\de/i.test(digits)) return true
  if (digits[0] === '"') return true
  const value = Number(digits)
  return Number.isFinite(value) && decimalOf(digits) === decimalOf(String(value))
}

/** One spelling for each value: its digits without zeros at either end, and the power of ten of the last one. */
function decimalOf(number: string): string {
  const [, sign = '', whole = '', fraction = '', exponent = '0'] =
    /^(-?)(\d*)(?:\.(\d*))?(?:e([+-]?\d+))?$/i.exec(number) ?? []
  const digits = `${whole}${fraction}`.replace(/^0+/, '')
  const shortened = withoutLastZeros(digits)
  if (shortened === '') return '0'
  return `${sign}${shortened}e${Number(exponent) - fraction.length + digits.length - shortened.length}`
}

/** By hand, since a pattern starts again inside each run of zeros. */
function withoutLastZeros(digits: string): string {
  let end = digits.length
  while (digits[end - 1] === '0') end--
  return digits.slice(0, end)
}
