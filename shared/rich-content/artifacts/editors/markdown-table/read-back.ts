/*
 * Reads a freshly written table again and refuses it when the result would differ from what was
 * meant. `checkReadBack` reads both the previous and the written text with `readTable`, then
 * compares table shape, header and rows in that order, throwing a `TableWriteRefused` at the first
 * mismatch.
 */
import { parseFenceOpener } from '@quendal/rich-content/code-ranges'
import { isHtmlBlockStart } from '@quendal/rich-content/html-blocks'
import { findTableEnd, isPipeTableStart, splitTableCells, unescapeTablePipes } from '@quendal/rich-content/pipe-tables'
import { TableWriteRefused } from './refused'

const isFilled = (line: string) => line.trim() !== ''

/**
 * The result only words the refusal message; no comparison depends on it.
 */
function kindOf(line: string): string {
  const text = line.trim()
  if (/^(?:[-+*]|\d{1,9}[.)])(?:\s|$)/.test(text)) return 'list'
  if (text.startsWith('>')) return 'blockquote'
  if (/^#{1,6}(?:\s|$)/.test(text)) return 'heading'
  if (parseFenceOpener(line) || line.startsWith('    ')) return 'code'
  return isHtmlBlockStart(line) ? 'html' : 'paragraph'
}

/**
 * Pads or cuts to the header's width, so "| 1 |" at width 2 gives "1" and an empty cell, and cells
 * beyond the header don't count.
 */
const cellsOf = (line: string, width: number) => {
  const cells = splitTableCells(line).map(unescapeTablePipes)
  return Array.from({ length: width }, (_, index) => cells[index] ?? '')
}

function readTable(text: string) {
  const lines = text.split(/\r\n|\r|\n/)
  if (!isPipeTableStart(lines, 0)) {
    const first = lines.find(isFilled)
    return { kinds: first === undefined ? [] : [kindOf(first)] }
  }
  const end = findTableEnd(lines, 0)
  const next = lines.slice(end).find(isFilled)
  const header = splitTableCells(lines[0] ?? '').map(unescapeTablePipes)
  return {
    kinds: ['table', ...(next === undefined ? [] : [kindOf(next)])],
    header,
    rows: lines.slice(2, end),
  }
}

/**
 * The lookbehind lets a match start only at the first line feed of a run, so a long run inside the
 * text isn't tried again from each of its line feeds.
 */
const withoutLineFeedsAround = (text: string) => text.replace(/^\n+/, '').replace(/(?<!\n)\n+$/, '')

const areSame = (one: readonly string[], other: readonly string[]) =>
  one.length === other.length && one.every((cell, index) => cell === other[index])

/** Throws when the written text would not read as the same table with its new cells. */
export function checkReadBack(written: string, previous: string): void {
  const text = withoutLineFeedsAround(written)
  const before = readTable(withoutLineFeedsAround(previous))
  if (!before.rows) return
  const { kinds, header, rows } = readTable(text)
  const refused = (reason: string, row = text) => new TableWriteRefused(row, reason)
  const named = kinds.join(' + ') || 'nothing'
  if (!rows) throw refused(`it would read as ${named}, not one table`)

  const [first = '', , ...lines] = text.split('\n').filter(isFilled)
  // Filled lines that already stood outside the table may stay outside. With 5 filled lines
  // before, of which 2 were read as rows, 5 - 2 - 2 leaves 1 such line.
  const outside = Math.max(0, previous.split('\n').filter(isFilled).length - 2 - before.rows.length)
  if (rows.length < lines.length - outside) {
    throw refused(`it would read as ${named} — ${rows.length} of ${lines.length} rows would stay in the table`)
  }
  if (!areSame(splitTableCells(first).map(unescapeTablePipes), header))
    throw refused('the header would read back differently')
  for (const [index, row] of rows.entries()) {
    const line = lines[index] ?? ''
    // `lines` are split at line feeds only, while `rows` are also split at carriage returns. A
    // line ending in one therefore differs as text, and its cells decide.
    if (line === row || areSame(cellsOf(line, header.length), cellsOf(row, header.length))) continue
    throw refused(`row ${index + 1} would read back differently`, line)
  }
}
