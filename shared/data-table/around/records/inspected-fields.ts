import { isEmptyValue } from '@quendal/data-table/rules/values/empty-value'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { parseJson } from '@quendal/kit/parse-json'
import { isPlainRecord } from '@quendal/kit/unknown-value'

interface RawField {
  readonly key: string
  readonly value: unknown
}

/** The members of the row; a row that is no record is one value. */
export function rawFields(row: unknown, namedKeys: Iterable<string> = []): readonly RawField[] {
  if (!isPlainRecord(row)) return [{ key: 'value', value: row }]
  const named = new Set(namedKeys)
  return Object.entries(row).flatMap(([key, value]) => (named.has(key) ? [] : { key, value }))
}

const isList = (value: unknown): value is object => isPlainRecord(value) || Array.isArray(value)

/** The structure that the value is, or that a text holds; nothing for plain values. */
export function structureOf(value: unknown): object | undefined {
  if (isList(value)) return value
  if (typeof value !== 'string' || !/^\s*[{[]/.test(value)) return undefined
  const parsed = parseJson(value)
  return isList(parsed) ? parsed : undefined
}

export const isMissingValue = isEmptyValue

export const copiedFieldText = (value: unknown): string =>
  typeof value === 'object' && value !== null && !(value instanceof Date)
    ? JSON.stringify(value, null, 2)
    : cellText(value)

const LONGEST_LINE = 160

export const isLongText = (text: string): boolean => text.includes('\n') || text.length > LONGEST_LINE
