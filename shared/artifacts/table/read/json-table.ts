// Models write tables as JSON, too. Here they become markdown, which is what everybody reads and changes.
import { isRecord } from '@quendal/kit/unknown-value'
import { writeMarkdownTable } from '@quendal/rich-content/artifacts/editors'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'
import { readFields, valueInWords } from '@quendal/rich-content/written-fields'

const TABLE_NAMES = { headers: ['columns', 'header', 'head'], rows: ['data', 'body', 'items'] }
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

const inCell = (value: unknown) => valueInWords(value).replace(/\s*\n\s*/g, '\n')

/** The text, or the markdown of the table that it describes. */
export function tableText(text: string): string {
  const value = parseWrittenJson(text)
  const { headers, rows } = isRecord(value)
    ? readFields(value, TABLE_NAMES).fields
    : { headers: undefined, rows: value }
  if (!Array.isArray(rows)) return text
  const named = Array.isArray(headers)
    ? headers
    : [...new Set(rows.filter(isRecord).flatMap((row) => Object.keys(row)))]
  const columns = named.map(columnOf)
  const cells = rows.map((row) =>
    isRecord(row) ? columns.map(({ key, label }) => row[key] ?? row[label]) : [row].flat(),
  )
  if (columns.length === 0) return text
  return writeMarkdownTable('', {
    headers: columns.map(({ label }) => inCell(label)),
    // A row needs a cell.
    rows: cells.map((row) => (row.length > 0 ? row.map(inCell) : [''])),
  })
}
