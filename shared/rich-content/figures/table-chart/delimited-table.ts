import { parseDelimited } from '@quendal/kit/delimited-text'

/** A table as it is charted. A row may have more or fewer cells than there are headers; a missing one is empty. */
export interface DelimitedTable {
  readonly headers: readonly string[]
  /** Texts; other callers may have numbers in them. */
  readonly rows: readonly (readonly unknown[])[]
}

const DELIMITERS = ['\t', ',', ';']

/** Reads rows that a person or a program has written; nothing when the text is no table with a header. */
export function parseDelimitedTable(text: string): DelimitedTable | null {
  const lines = text.replace(/\r\n?/g, '\n').trim()
  const [first = ''] = lines.split('\n', 1)
  const delimiter = DELIMITERS.find((sign) => first.includes(sign))
  if (delimiter === undefined) return null
  const records = parseDelimited(lines, { delimiter, skipEmptyLines: 'greedy' }).data
  const [headers, ...rows] = records.map((record) => record.map((cell) => cell.trim()))
  return headers && headers.length >= 2 && rows.length > 0 ? { headers, rows } : null
}
