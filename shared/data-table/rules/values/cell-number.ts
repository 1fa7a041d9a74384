import { readWholeNumber } from '@quendal/data-table/rules/filters/read-number'
import { isFiniteNumber } from '@quendal/kit/unknown-value'

/** Signs of currencies and percents, and blanks, also those that part groups. */
const AROUND_NUMBERS = /[\p{Sc}%\s]/gu
const MINUS = /^[\p{Pd}−]/u

const numberInText = (text: string) => readWholeNumber(text.replace(AROUND_NUMBERS, '').replace(MINUS, '-'))

/** The value as sums count it; null for what is no number as a whole. */
export function cellNumber(value: unknown): number | null {
  if (typeof value === 'boolean') return Number(value)
  if (typeof value === 'string') return numberInText(value) ?? null
  const number = typeof value === 'bigint' ? Number(value) : value
  return isFiniteNumber(number) ? number : null
}
