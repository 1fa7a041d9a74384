// Models write tables as JSON, too. Here they become markdown, which is what everybody reads and changes.
import { writeMarkdownTable } from '@quendal/rich-content/artifacts/editors'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'
import { readWrittenTable } from '../../written-table'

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
