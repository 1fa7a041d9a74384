// What is being typed into a number field, before it is a number.

import {
  type DecimalSign,
  decimalSignOf,
  groupsDigits,
  numberToType,
  usualDecimalSign,
} from '@quendal/kit/decimal-sign'
import { withPlainDigits } from '@quendal/kit/written-number/plain-digits'

const SPACERS = /[\s_'’]/g
/** Books write what is less than nothing in brackets, and many keyboards and texts have a longer minus. */
const BRACKETED = /^\(([^)]*)\)?$/
const MINUS = /^[\p{Pd}−]/u
const WHOLE = /^[+-]?\d+$/
const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i
const WHOLE_DRAFT = /^[+-]?\d*$/
const DECIMAL_DRAFT = /^[+-]?\d*\.?\d*(e[+-]?\d*)?$/i

/** In the digits of an ASCII keyboard, without groups, and with a decimal point. */
function plainDraft(text: string, integer: boolean): string {
  const bare = withPlainDigits(text).replaceAll(SPACERS, '').replace(BRACKETED, '-$1').replace(MINUS, '-')
  const decimalSign = integer ? undefined : (decimalSignOf([bare]) ?? usualDecimalSign(bare))
  const isGroup = (sign: string) => (decimalSign ? sign !== decimalSign : groupsDigits(sign as DecimalSign))
  return bare.replace(/[.,]/g, (sign) => (isGroup(sign) ? '' : '.'))
}

export function parseNumberDraft(text: string, integer = false): number | null {
  const cleaned = plainDraft(text, integer)
  const number = (integer ? WHOLE : DECIMAL).test(cleaned) ? Number(cleaned) : Number.NaN
  return Number.isFinite(number) ? number : null
}

export const isBlankDraft = (text: string, integer = false): boolean => plainDraft(text, integer) === ''

/** Whether the text can still become a number. */
export const isNumberDraft = (text: string, integer = false): boolean =>
  (integer ? WHOLE_DRAFT : DECIMAL_DRAFT).test(plainDraft(text, integer))

/** Nothing, null and `NaN` are no value. */
export const valueOrNull = (value: number | null | undefined): number | null =>
  value == null || Number.isNaN(value) ? null : value

export function draftOf(value: number | null | undefined): string {
  const number = valueOrNull(value)
  return number === null ? '' : numberToType(number)
}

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

/** With Shift an arrow key makes so many steps at once. */
const LARGE_STEPS = 10

/** Where an arrow key leads from a number; nothing for any other key. */
export function numberByKey(
  { key, shiftKey }: { readonly key: string; readonly shiftKey: boolean },
  base: number,
  step = 1,
  range: NumberRange = {},
): number | undefined {
  if (key !== 'ArrowUp' && key !== 'ArrowDown') return undefined
  const way = key === 'ArrowUp' ? 1 : -1
  return stepped(base, way * step * (shiftKey ? LARGE_STEPS : 1), range)
}
