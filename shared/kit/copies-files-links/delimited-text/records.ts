import { ownValue } from '../../values/own-value'
import { isRecord, jsonOf, textOf } from '../../values/unknown-value'
import { type DelimitedTextOptions, delimitedText } from './write'

type RecordColumn = string | { readonly key: string; readonly header: string }

/** The text with a first line of headers. Without columns, those are all keys in the order in which they first occur. */
export function delimitedFromRecords(
  records: readonly Readonly<Record<string, unknown>>[],
  columns: readonly RecordColumn[] = keysOf(records),
  options?: Pick<DelimitedTextOptions, 'format' | 'spreadsheetSafe'>,
): string {
  const named = columns.map((column) => (typeof column === 'string' ? { key: column, header: column } : column))
  const rows = records.map((record) => named.map(({ key }) => cellOf(ownValue(record, key))))
  return delimitedText([named.map(({ header }) => header), ...rows], options)
}

/** The same for rows whose values stand in the order of the headers, or under their names. */
export function delimitedFromColumns(
  headers: readonly string[],
  rows: readonly (readonly unknown[] | Readonly<Record<string, unknown>>)[],
  options?: Pick<DelimitedTextOptions, 'format' | 'spreadsheetSafe'>,
): string {
  const cells = rows.map((row) =>
    headers.map((header, index) => cellOf(isRecord(row) ? ownValue(row, header) : row[index])),
  )
  return delimitedText([headers, ...cells], options)
}

const keysOf = (records: readonly object[]) => [...new Set(records.flatMap((record) => Object.keys(record)))]

const cellOf = (value: unknown) =>
  typeof value === 'object' && value !== null ? (jsonOf(value) ?? textOf(value)) : value
