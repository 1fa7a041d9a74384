// Models write tables as JSON, too. Here they become markdown, which is what everybody reads and changes.
import { parseMarkdownTable, writeMarkdownTable } from '@quendal/rich-content/artifacts/editors'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'
import { unescapeTablePipes } from '@quendal/rich-content/pipe-tables'
import { readWrittenTable, withTableTexts } from '../../written-table'

const inCell = (text: string) => text.replace(/\s*\n\s*/g, '\n')

interface TableText {
  /** Empty for a table that is written as markdown: what it is called stands above it. */
  readonly title: string
  readonly content: string
}

/** The text, or the markdown of the table that it describes. */
export function readTableText(text: string): TableText {
  const { title, headers, rows } = readWrittenTable(parseWrittenJson(text))
  if (!rows || headers.length === 0) return { title: '', content: text }
  const content = writeMarkdownTable('', {
    headers: headers.map(inCell),
    // A row needs a cell.
    rows: rows.map((cells) => (cells.length > 0 ? cells.map(inCell) : [''])),
  })
  return { title, content }
}

/** The text with its table as somebody has changed it. One in JSON stays so, since its title stands there. */
export function withTableChanged(text: string, changed: string): string {
  const table = parseMarkdownTable(changed)
  if (!table || readTableText(text).content === text) return changed
  const headers = table.headers.map(unescapeTablePipes)
  const rows = table.rows.map((cells) => cells.map(unescapeTablePipes))
  return JSON.stringify(withTableTexts(parseWrittenJson(text), { headers, rows }), null, 2)
}
