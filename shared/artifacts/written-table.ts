// Models write tables as values, in several forms.
import { isRecord } from '@quendal/kit/unknown-value'
import type { TableCells } from '@quendal/rich-content/artifacts/editors'
import { type Fields, readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'

const TABLE_NAMES = {
  headers: ['columns', 'header', 'head'],
  rows: ['data', 'body', 'items'],
  title: ['name', 'caption'],
  type: [],
}
const HEADER_NAMES = { label: ['title', 'header', 'name', 'text'], key: ['id', 'field', 'accessor', 'accessor key'] }

interface Column {
  readonly label: string
  /** Of its cells in rows that are records. */
  readonly key: string
}

function columnOf(header: unknown): Column {
  if (!isRecord(header)) return { label: valueInWords(header), key: valueInWords(header) }
  const { fields } = readFields(header, HEADER_NAMES)
  const [label, key] = [valueInWords(fields.label), valueInWords(fields.key)]
  return { label: label || key, key: key || label }
}

interface WrittenTable {
  /** Empty where nothing names the columns. */
  readonly headers: readonly string[]
  /** Nothing where the value holds no list of them. */
  readonly rows?: readonly (readonly string[])[]
  /** What it is called, and what else is said of it; empty where nothing is. */
  readonly title: string
}

const recordOf = (table: unknown): Fields => (isRecord(table) ? table : { rows: table })

/** The texts of a table, whose rows may be lists, or records under the heads. */
export function readWrittenTable(table: unknown): WrittenTable {
  const { fields, rest } = readFields(recordOf(table), TABLE_NAMES)
  const { headers, rows } = fields
  const written: readonly unknown[] | undefined = Array.isArray(rows) ? rows : undefined
  const named = Array.isArray(headers)
    ? headers
    : [...new Set(written?.filter(isRecord).flatMap((row) => Object.keys(row)))]
  const columns = named.map(columnOf)
  const cellsOf = (row: unknown) =>
    isRecord(row) ? columns.map(({ key, label }) => row[key] ?? row[label]) : [row].flat()
  return {
    title: withRestInLine(valueInWords(fields.title), rest),
    headers: columns.map(({ label }) => label),
    ...(written && { rows: written.map((row) => cellsOf(row).map((cell) => valueInWords(cell))) }),
  }
}

/** The value with other texts in its table. What it is called, and all else that is said of it, stays. */
export function withTableTexts(table: unknown, { headers, rows }: TableCells): Fields {
  const { fields } = readFields(recordOf(table), TABLE_NAMES)
  const others = Object.entries(recordOf(table)).filter(([, part]) => part !== fields.headers && part !== fields.rows)
  return { ...Object.fromEntries(others), headers, rows }
}
