import { unwrapInlineCodeSpans } from '@quendal/rich-content/fenced-texts'
import { splitTableCells } from '@quendal/rich-content/pipe-tables'
import { tableLinesOf } from './lines'

export interface TableCells {
  readonly headers: readonly string[]
  /** The cells as they are written; a row may have more or fewer than there are headers. */
  readonly rows: readonly (readonly string[])[]
}

export interface MarkdownTable extends TableCells {
  /** The rows by the names of their columns. */
  readonly normalizedData: readonly Readonly<Record<string, string>>[]
}

export type Alignment = 'left' | 'center' | 'right'

/** What the column's values go by: its header without markup, a link with where it leads. */
export const tableHeaderKey = (header: string): string =>
  unwrapInlineCodeSpans(header)
    .replace(/\*\*([^*]+)\*\*/g, '$1')
    .replace(/\*([^*]+)\*/g, '$1')
    .replace(/(?<![\p{L}\p{N}])_([^_]+)_(?![\p{L}\p{N}])/gu, '$1')
    .replace(/\[([^[\]]*)\]\(([^()]*)\)/g, '$1|$2')
    .trim()

/** The table without its rows by name, which cost more than all else of it. */
export function readTableCells(text: string): TableCells | undefined {
  const table = tableLinesOf(text)
  const cellsAt = (index: number) => splitTableCells(table?.lines[index] ?? '')
  const headers = table ? cellsAt(table.header) : []
  return !table || headers.length === 0 ? undefined : { headers, rows: table.data.map(cellsAt) }
}

function readTable(text: string): MarkdownTable | undefined {
  const table = readTableCells(text)
  if (!table) return undefined
  const keys = table.headers.map(tableHeaderKey)
  const normalizedData = table.rows.map((row) => Object.fromEntries(keys.map((key, index) => [key, row[index] ?? ''])))
  return { ...table, normalizedData }
}

export function parseMarkdownTable(text: string): MarkdownTable | undefined {
  try {
    return readTable(text)
  } catch (error) {
    // Views that organizations store hand in what they have, which may be no text.
    console.error('[parseMarkdownTable] Parse error:', error)
    return undefined
  }
}

/** How a delimiter cell aligns its column. */
export function alignmentOf(cell: string): Alignment {
  const text = cell.trim()
  if (!text.endsWith(':') || text.length < 2) return 'left'
  return text.startsWith(':') ? 'center' : 'right'
}

export function tableAlignments(text: string): Alignment[] {
  const table = tableLinesOf(text)
  return table ? splitTableCells(table.lines[table.delimiter] ?? '').map(alignmentOf) : []
}
