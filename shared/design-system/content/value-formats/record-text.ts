import { NO_VALUE } from '@quendal/kit/no-value'
import { isPlainRecord, stringOrEmpty, textOf } from '@quendal/kit/unknown-value'
import { dateFormat, dateTimeFormat } from './date-formats'
import { jsonText } from './readers'

export interface DateRange {
  readonly from: string
  readonly to: string
  readonly hasTime: boolean
}

const ISO_DATE = /^\d{4}-\d{2}-\d{2}$/
const ISO_DATE_TIME = /^\d{4}-\d{2}-\d{2}[T ]\d{2}:\d{2}(?::\d{2})?(?:\.\d+)?(?:Z|[+-]\d{2}:?\d{2})?$/

/** How many records inside each other a summary spells out, not counting the outermost. */
const LEVELS_SHOWN = 2

/** A record of exactly `from` and `to`, or `start` and `end`, both ISO dates. */
export function readDateRange(value: unknown): DateRange | null {
  if (!isPlainRecord(value) || Object.keys(value).length !== 2) return null
  const [first, last] = 'from' in value ? [value.from, value.to] : [value.start, value.end]
  const [from, to] = [stringOrEmpty(first).trim(), stringOrEmpty(last).trim()]
  if (![from, to].every((end) => ISO_DATE.test(end) || ISO_DATE_TIME.test(end))) return null
  return { from, to, hasTime: !ISO_DATE.test(from) || !ISO_DATE.test(to) }
}

/** "Mar 5, 2025 – Mar 7, 2025" for a range, the summary of any other plain record, else null. */
export function dateRangeText(value: unknown): string | null {
  const range = readDateRange(value)
  if (range) {
    const endFormat = range.hasTime ? dateTimeFormat : dateFormat
    const [from, to] = [endFormat.format(range.from, {}), endFormat.format(range.to, {})]
    if (from && to) return from === to ? from : `${from} – ${to}`
  }
  return isPlainRecord(value) ? objectSummary(value) : null
}

/** A record on one line: "first name: Ada, address: (city: London)". */
export function objectSummary(record: Readonly<Record<string, unknown>>, depth = 0): string {
  return Object.entries(record)
    .map(([key, member]) => `${key.replace(/[_-]+/g, ' ')}: ${memberText(member, depth)}`)
    .join(', ')
}

/** A value as it is stored, for when no format can do better. */
export function storedValueText(value: unknown): string {
  return dateRangeText(value) || jsonText(value)
}

function memberText(member: unknown, depth: number): string {
  if (member === null || member === undefined) return NO_VALUE
  if (Array.isArray(member)) return member.map((item) => memberText(item, depth + 1)).join(', ')
  if (!isPlainRecord(member)) return textOf(member)
  return depth < LEVELS_SHOWN ? `(${objectSummary(member, depth + 1)})` : '…'
}
