import { isFiniteNumber } from '@quendal/kit/unknown-value'

/** Commas, blanks and apostrophes may only part groups: "3,5" is no 35, and "1.234,56" no 1.23456. */
const NUMBER = /^(?:\d+|\d{1,3}(?:[,\s'’]\d{2,3}){0,12}[,\s'’]\d{3}|(?=\.\d))(?:\.\d*)?$/
const LONGEST = 100

/** The one number in a text, such as "$1,200.50" or "12 items"; nothing where there is none, or more. */
export function readNumberIn(text: string): number | undefined {
  if (text.length > LONGEST) return undefined
  // The full stop of "No.5" belongs to the word before it.
  const first = text.search(/(?<!\p{L})\.\d|\d/u)
  const end = text.search(/\d\D*$/) + 1
  const [prefix, digits] = [text.slice(0, first), text.slice(first, end)]
  const minuses = (prefix + text.slice(end)).match(/[\p{Pd}−]/gu)?.length ?? 0
  if (first === -1 || !NUMBER.test(digits) || minuses > 1 || (minuses === 1 && !/[\p{Pd}−]/u.test(prefix))) {
    return undefined
  }
  const value = Number(digits.replace(/[,\s'’]/g, ''))
  return minuses === 1 && value !== 0 ? -value : value
}

/** A text that is a number as a whole. */
const WHOLE = /^[+-]?[\d,.]+(?:e[+-]?\d+)?$/i

export function readWholeNumber(text: string): number | undefined {
  const trimmed = text.trim()
  if (!WHOLE.test(trimmed)) return undefined
  const [, sign, digits = '', exponent = ''] = /^([+-]?)([^e]*)(.*)$/i.exec(trimmed) ?? []
  const value = NUMBER.test(digits) ? Number(sign + digits.replaceAll(',', '') + exponent) : undefined
  return isFiniteNumber(value) ? value : undefined
}
