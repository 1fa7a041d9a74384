import { splitTableCells } from '@quendal/rich-content/pipe-tables'
import { filledLinesOf, withDataLines } from './lines'
import type { TableCells } from './read'
import { checkReadBack } from './read-back'
import { freshRow, lineEndOf, type PipeStyle, pipeStyleOf, rewriteRow } from './rows'

const delimiterRow = ({ length }: readonly string[], style?: PipeStyle) => freshRow(Array(length).fill('---'), style)

/** Rewrites the row, and drops the cells for which there is no text any more. */
function rewriteWholeRow(line: string, texts: readonly string[], style: PipeStyle): string {
  const dropped = splitTableCells(line).slice(texts.length)
  return dropped.some((cell) => cell !== '') ? freshRow(texts, style) + lineEndOf(line) : rewriteRow(line, texts)
}

/** Finds lines that already say what a row is to say, each once and in their order. */
function unusedLines(lines: readonly string[]) {
  const places = new Map<string, number[]>()
  for (const [index, line] of [...lines.entries()].reverse()) {
    const key = JSON.stringify(splitTableCells(line))
    const found = places.get(key)
    if (found) found.push(index)
    else places.set(key, [index])
  }
  let last = -1
  return (texts: readonly string[]): string | undefined => {
    const found = places.get(JSON.stringify(texts))
    while (found && found.length > 0) {
      const index = found.pop() ?? 0
      if (index <= last) continue
      last = index
      return lines[index]
    }
    return undefined
  }
}

/**
 * Writes the table with these cells. Lines that say the same as before stay as they are. Throws a `TableWriteRefused` when
 * the text would read as something else.
 */
export function writeMarkdownTable(text: string, { headers, rows }: TableCells): string {
  const table = filledLinesOf(text)
  if (!table) return [freshRow(headers), delimiterRow(headers), ...rows.map((row) => freshRow(row))].join('\n')
  const { header, delimiter, data } = table
  const lines = [...table.lines]
  const headerLine = lines[header] ?? ''
  const style = pipeStyleOf(headerLine)
  const lineEnd = lineEndOf(headerLine)
  lines[header] = rewriteWholeRow(headerLine, headers, style)
  if (splitTableCells(headerLine).length !== headers.length) lines[delimiter] = delimiterRow(headers, style) + lineEnd
  const written = () => {
    if (rows.length === data.length) {
      for (const [index, place] of data.entries()) {
        lines[place] = rewriteWholeRow(lines[place] ?? '', rows[index] ?? [], style)
      }
      return lines
    }
    const unused = unusedLines(data.map((place) => lines[place] ?? ''))
    return withDataLines(
      { ...table, lines },
      rows.map((row) => unused(row) ?? freshRow(row, style) + lineEnd),
    )
  }
  const next = written().join('\n')
  if (next !== text) checkReadBack(next, text)
  return next
}
