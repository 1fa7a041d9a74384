import { displayLocale, formatDurationSeconds, valueNumberFormat } from '@quendal/kit/format-time'
import { parseJson } from '@quendal/kit/parse-json'
import { isFiniteNumber, jsonOf, stringOrEmpty, textOf } from '@quendal/kit/unknown-value'
import type { FormatOptions } from './value-format'

const MOST_DECIMALS_UNASKED = 10

/** A number, or a text like "$1,234.50" or "12 %". A comma is always taken for grouping. */
export function readNumber(value: unknown): number | null {
  return readPlainNumber(typeof value === 'string' ? value.replace(/[,\s$€£¥%]/g, '') : value)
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
