import { isPlainRecord, jsonOf } from '@quendal/kit/unknown-value'
import { fileText } from './file-text'

/** A number or yes/no whose writing says more than its value, as `1.10` or `007` do. */
export class WrittenValue {
  constructor(
    readonly value: number | boolean,
    readonly written: string,
  ) {}

  /** In a list that a notice quotes, it is the value. */
  toJSON(): number | boolean {
    return this.value
  }
}

const plainValue = (value: unknown): unknown => (value instanceof WrittenValue ? value.value : value)

export const numberIn = (value: unknown): number | undefined => {
  const number = plainValue(value)
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined
}

export function settingText(value: unknown): string | undefined {
  if (value instanceof WrittenValue) return value.written
  if (typeof value === 'string') return fileText(value).trim() || undefined
  if (typeof value === 'number' || typeof value === 'boolean') return String(value)
  if (value instanceof Date && !Number.isNaN(value.getTime())) return value.toISOString().slice(0, 10)
  return undefined
}

const YES = ['true', 'yes', 'on', '1']
const NO = ['false', 'no', 'off', '0', 'none']

/** Nothing when the value says neither yes nor no. */
export function settingFlag(setting: unknown): boolean | undefined {
  const value = plainValue(setting)
  if (typeof value === 'boolean') return value
  if (typeof value === 'number') return value !== 0
  if (typeof value !== 'string') return undefined
  const word = value.trim().toLowerCase()
  return YES.includes(word) ? true : NO.includes(word) ? false : undefined
}

const INCH = 72
const UNITS: Readonly<Record<string, number>> = {
  in: INCH,
  inch: INCH,
  inches: INCH,
  '"': INCH,
  cm: INCH / 2.54,
  mm: INCH / 25.4,
  pt: 1,
  px: 0.75,
}
const LENGTH = /^\s*(-?\d+(?:\.\d+)?)\s*(in|inch|inches|"|cm|mm|pt|px)?\s*$/i

/** In points. A number without a unit means inches. */
export function parseLength(value: unknown): number | undefined {
  const inches = numberIn(value)
  if (inches !== undefined) return inches * INCH
  const [, number, unit = 'in'] = (typeof value === 'string' && LENGTH.exec(value)) || []
  return number === undefined ? undefined : Number(number) * (UNITS[unit.toLowerCase()] ?? INCH)
}

/** The value as a notice quotes it. */
export const shownSetting = (value: unknown): string =>
  value === null || Array.isArray(value) || isPlainRecord(value)
    ? (jsonOf(value) ?? '')
    : (settingText(value) ?? String(value))
