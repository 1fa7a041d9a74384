// What is being typed into a number field, before it is a number.

import { foldDigits } from '@quendal/kit/fold-digits'

const SPACERS = /[,\s_]/g
const WHOLE = /^[+-]?\d+$/
const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i
const WHOLE_DRAFT = /^[+-]?\d*$/
const DECIMAL_DRAFT = /^[+-]?\d*\.?\d*(e[+-]?\d*)?$/i

/** In the digits of an ASCII keyboard, without what only groups them. */
export const cleanedDraft = (text: string): string => foldDigits(text).replaceAll(SPACERS, '')

const ONE_COMMA = /^[+-]?(\d*),(\d+)(?:e|$)/i
const THOUSANDS = /^[1-9]\d{0,2},\d{3}$/

/**
 * With a point where most of Europe writes a comma: "77,50" must never become 7,750. A comma that can group digits does
 * so, as in "1,234".
 */
function withDecimalPoint(text: string): string {
  const lastPoint = text.lastIndexOf('.')
  if (lastPoint >= 0 && text.indexOf(',') > lastPoint) return text.replaceAll('.', '').replace(',', '.')
  const [, whole, fraction] = ONE_COMMA.exec(text) ?? []
  const isDecimal = fraction !== undefined && !THOUSANDS.test(`${whole},${fraction}`)
  return isDecimal ? text.replace(',', '.') : text
}

const readable = (text: string, integer: boolean): string =>
  cleanedDraft(integer ? text : withDecimalPoint(foldDigits(text).replaceAll(/[\s_]/g, '')))

export function parseNumberDraft(text: string, integer = false): number | null {
  const cleaned = readable(text, integer)
  const number = (integer ? WHOLE : DECIMAL).test(cleaned) ? Number(cleaned) : Number.NaN
  return Number.isFinite(number) ? number : null
}

/** Whether the text can still become a number. */
export const isNumberDraft = (text: string, integer = false): boolean =>
  (integer ? WHOLE_DRAFT : DECIMAL_DRAFT).test(readable(text, integer))

/** Nothing, null and `NaN` are no value. */
export const valueOrNull = (value: number | null | undefined): number | null =>
  value == null || Number.isNaN(value) ? null : value

export const draftOf = (value: number | null | undefined): string => String(valueOrNull(value) ?? '')

export interface NumberRange {
  readonly min?: number | undefined
  readonly max?: number | undefined
}

export const clamped = (value: number, { min, max }: NumberRange): number =>
  Math.max(Math.min(value, max ?? value), min ?? Number.NEGATIVE_INFINITY)

export const isOutside = (value: number | null, range: NumberRange): boolean =>
  value !== null && clamped(value, range) !== value

/** Digits after the point, also of a number whose text has an exponent. */
function decimalsOf(value: number): number {
  const [digits = '', exponent = '0'] = String(value).split('e')
  return Math.max(0, (digits.split('.')[1]?.length ?? 0) - Number(exponent))
}

const MOST_DECIMALS = 100

/** The number after so many steps, without the tails that binary fractions have. */
export function stepped(base: number, by: number, range: NumberRange): number {
  const decimals = Math.min(MOST_DECIMALS, Math.max(decimalsOf(by), decimalsOf(base)))
  return clamped(Number((base + by).toFixed(decimals)), range)
}
