import { decimalSignOf, withPointsForCommas } from '@quendal/kit/decimal-sign'
import { displayLocale, formatDurationSeconds, valueNumberFormat } from '@quendal/kit/format-time'
import { cachedNumberFormat } from '@quendal/kit/format-time/formatters'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { parseJson } from '@quendal/kit/parse-json'
import { isFiniteNumber, jsonOf, stringOrEmpty, textOf } from '@quendal/kit/unknown-value'
import { readWrittenNumber } from '@quendal/kit/written-number'
import { withoutDigitGroups } from '@quendal/kit/written-number/digit-groups'
import type { FormatOptions } from './value-format'

const MOST_DECIMALS_UNASKED = 10

/** Money signs and percents, which a number may stand beside. */
const SIGNS = /[$€£¥%]/g
/** As programs write numbers. JavaScript also reads "0x10" as one. */
const PLAIN = /^[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?$/i
/** No number is longer, and the patterns could take long over a longer text. */
const LONGEST = 100

/** The text in the digits that programs write; nothing for one that is no number as a whole. */
function plainDigitsOf(text: string): string | undefined {
  if (text.length > LONGEST) return undefined
  if (PLAIN.test(text)) return text
  const ungrouped = withoutDigitGroups(text)
  const written = readWrittenNumber(decimalSignOf([ungrouped]) === ',' ? withPointsForCommas(ungrouped) : ungrouped)
  if (!written || written.isBracketed || written.short + written.before + written.behind !== '') return undefined
  return written.sign.replace('−', '-') + written.whole.replaceAll(',', '') + written.fraction
}

/**
 * A number, or a text like "$1,234.50", "12 %" or "19,90 €". Where it could be read in two ways, as "1,250" could, it is read as
 * in English.
 */
export function readNumber(value: unknown): number | null {
  if (typeof value !== 'string') return readPlainNumber(value)
  const number = readPlainNumber(plainDigitsOf(value.replace(SIGNS, '').trim()))
  // Of more digits the last ones would come out as others.
  return number !== null && Math.abs(number) <= Number.MAX_SAFE_INTEGER ? number : null
}

/** The same for an amount of the currency. A text that names another one says another amount. */
export function readAmount(value: unknown, currency: string): number | null {
  const signs = stringOrEmpty(value).match(SIGNS) ?? []
  if (signs.length === 0) return readNumber(value)
  const look = { style: 'currency', currency, currencyDisplay: 'narrowSymbol' } as const
  const own = nullIfThrown(() => cachedNumberFormat('en-US', look).format(0)) ?? ''
  return signs.every((sign) => own.includes(sign)) ? readNumber(value) : null
}

/** A number, or a text that is nothing but one. */
export function readPlainNumber(value: unknown): number | null {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return isFiniteNumber(number) ? number : null
}

export function jsonText(value: unknown): string {
  return (typeof value === 'object' ? jsonOf(value) : undefined) ?? textOf(value)
}

export function scalarText(value: unknown): string | null {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean' ? String(value) : null
}

/** A list, a JSON list in a text, or a text with commas between its items. */
export function readList(value: unknown): unknown[] | null {
  if (typeof value !== 'string') return Array.isArray(value) ? value : null
  const text = value.trim()
  const parsed = text.startsWith('[') ? parseJson(text) : undefined
  if (Array.isArray(parsed)) return parsed
  return text ? text.split(',').map((item) => item.trim()) : []
}

/** A number in the display locale, by the options `useGrouping` and `precision`. */
export function numberText(value: number, options: FormatOptions = {}): string {
  const precision = precisionOf(options)
  return valueNumberFormat(displayLocale(), {
    useGrouping: options.useGrouping !== false,
    minimumFractionDigits: precision ?? 0,
    maximumFractionDigits: precision ?? MOST_DECIMALS_UNASKED,
  }).format(value)
}

/** The option `precision`. One that no formatter would take is left out, since the value is not to blame for it. */
export function precisionOf(options: FormatOptions): number | undefined {
  const precision = readPlainNumber(options.precision)
  return precision !== null && precision >= 0 && precision <= 20 ? Math.floor(precision) : undefined
}

export function withAffixes(text: string, { prefix, suffix }: FormatOptions = {}): string {
  return stringOrEmpty(prefix) + text + stringOrEmpty(suffix)
}

/** The choice with this value, else the first that differs from it only in case. */
export function findChoice<Choice extends { readonly value: string }>(
  choices: readonly Choice[] | null | undefined,
  value: string,
): Choice | undefined {
  return (
    choices?.find((choice) => choice.value === value) ??
    choices?.find((choice) => choice.value.toLowerCase() === value.toLowerCase())
  )
}

export function durationSecondsText(seconds: unknown): string {
  return formatDurationSeconds(seconds, { signed: true })
}
