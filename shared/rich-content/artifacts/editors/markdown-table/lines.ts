import { isTableDelimiterRow } from '@quendal/rich-content/pipe-tables'
import { lineEndOf } from './rows'

interface TableLines {
  /** The whole text. */
  readonly lines: readonly string[]
  /** Where the table's lines stand among them. */
  readonly header: number
  readonly delimiter: number
  readonly data: readonly number[]
}

/** The places of the lines that aren't blank, of which a table needs two. */
export function filledLinesOf(text: string): TableLines | undefined {
  const lines = text.split('\n')
  const [header, delimiter, ...data] = lines.flatMap((line, index) => (line.trim() === '' ? [] : [index]))
  return header === undefined || delimiter === undefined ? undefined : { lines, header, delimiter, data }
}

/** The places of the table's lines; nothing when the second one separates no header from rows. */
export function tableLinesOf(text: string): TableLines | undefined {
  const table = filledLinesOf(text)
  return table && isTableDelimiterRow(table.lines[table.delimiter] ?? '') ? table : undefined
}

/** The lines with others in the place of the rows. Those at the end get the line ends that their places ask for. */
export function withDataLines({ lines, header, delimiter, data }: TableLines, written: readonly string[]): string[] {
  const first = data[0] ?? delimiter + 1
  const end = (data.at(-1) ?? delimiter) + 1
  const next = [...lines.slice(0, first), ...written, ...lines.slice(end)]
  const lineEnd = lineEndOf(lines[header] ?? '')
  if (end < lines.length || lineEnd === '') return next
  const lastEnd = lineEndOf(lines.at(-1) ?? '')
  return next.map((line, index) => {
    if (index < first - 1) return line
    return line.replace(/\r$/, '') + (index < next.length - 1 ? lineEnd : lastEnd)
  })
}
