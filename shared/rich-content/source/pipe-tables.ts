// Where a pipe table starts and ends, and how a row splits into cells, for all who read or edit markdown by its lines.
import { isFenceOpenerLine } from './code-ranges'
import { isHtmlBlockStart } from './html-blocks'
import { indentWidth } from './indents'
import { createLineContext, isBlankLine, itemContentIndent, type LineContext } from './line-context'
import { isThematicBreak } from './thematic-break'

const DELIMITER_CELL = /^:?-+:?$/
const BLOCK_START = /^(?:[-+*](?:\s|$)|\d{1,9}[.)](?:\s|$)|>|#{1,6}(?:\s|$)|\[\^[^\]\s]+\]:)/
const QUOTE = /^ {0,3}>/
/** A line indented further is code. */
const MOST_INDENT = 3

/** The line's cells as they stand: cut at the pipes that no backslash escapes, the empty ones at its ends kept. */
export function splitOnPipes(line: string): string[] {
  if (!line.includes('\\')) return line.split('|')
  const cells: string[] = []
  let start = 0
  for (let at = 0; at < line.length; at++) {
    if (line[at] === '\\') at++
    else if (line[at] === '|') {
      cells.push(line.slice(start, at))
      start = at + 1
    }
  }
  return [...cells, line.slice(start)]
}

/** The row's cells, trimmed, without the empty ones that pipes at its ends make. */
export function splitTableCells(row: string): string[] {
  const cells = splitOnPipes(row).map((cell) => cell.trim())
  if (cells.length > 1 && cells[0] === '') cells.shift()
  if (cells.at(-1) === '' && (cells.length > 1 || !row.includes('|'))) cells.pop()
  return cells
}

export const unescapeTablePipes = (text: string): string => text.replaceAll('\\|', '|')

export const startsWithPipe = (line: string): boolean => line.trimStart().startsWith('|')

const isLooseDelimiterRow = (line = '') => line.includes('-') && /^[\s|:-]*$/.test(line)

export function isTableDelimiterRow(line: string): boolean {
  const cells = line.includes('|') && isLooseDelimiterRow(line) ? splitTableCells(line) : []
  return cells.length > 0 && cells.every((cell) => DELIMITER_CELL.test(cell))
}

const isBlockStart = (text: string) => BLOCK_START.test(text) || isThematicBreak(text)

const isOtherBlockStart = (text: string) => isBlockStart(text) || isFenceOpenerLine(text) || isHtmlBlockStart(text)

const isDelimiterLine = (line = '') => isTableDelimiterRow(line) && !isBlockStart(line.trim())

const haveSameWidth = (row = '', other = '') => splitTableCells(row).length === splitTableCells(other).length

/** Whether the line goes on with a table that a list item of this content indent holds. */
export function isTableBodyLine(line: string, containerIndent = 0): boolean {
  const text = line.trim()
  if (text === '' || indentWidth(line) - containerIndent > MOST_INDENT) return false
  return text.startsWith('|') || !isOtherBlockStart(text)
}

/** The content indent of the list item that holds the line; 0 when none does. */
export function containerIndentAt(
  lines: readonly string[],
  index: number,
  context: LineContext = createLineContext(),
): number {
  const indent = indentWidth(lines[index] ?? '')
  return indent === 0 ? 0 : context.containerAbove(lines, index - 1, indent)
}

/** Whether the line only goes on with a paragraph of a list item or a quote above it. */
function continuesParagraph(lines: readonly string[], index: number, context: LineContext): boolean {
  const start = context.paragraphStartAbove(lines, index - 1)
  const first = lines[start]
  const line = lines[index] ?? ''
  if (first === undefined) return false
  if (QUOTE.test(first)) return !QUOTE.test(line)
  return indentWidth(line) < (itemContentIndent(first) ?? containerIndentAt(lines, start, context))
}

/**
 * Whether a table may start at the line, though its second row may be missing. Whoever asks about many lines hands in one
 * context for all of them; without it each answer walks up the lines anew.
 */
export function isTableHeaderAt(
  lines: readonly string[],
  index: number,
  context: LineContext = createLineContext(),
): boolean {
  const line = lines[index] ?? ''
  const next = lines[index + 1]
  const text = line.trim()
  const isPipeRow = text.startsWith('|') && text.includes('|', 1)
  const isHeader = () =>
    !isBlankLine(line) &&
    isDelimiterLine(next) &&
    haveSameWidth(line, next) &&
    (text.startsWith('|') || !isOtherBlockStart(text))
  if (!isPipeRow && !isHeader()) return false
  return !continuesParagraph(lines, index, context) && !context.htmlStateAt(lines, index).open
}

/** Whether the line and the next one are the first two rows of a table. */
export function isPipeTableStart(
  lines: readonly string[],
  index: number,
  context: LineContext = createLineContext(),
): boolean {
  const line = lines[index] ?? ''
  const next = lines[index + 1]
  return (
    isDelimiterLine(next) &&
    haveSameWidth(line, next) &&
    isTableHeaderAt(lines, index, context) &&
    indentWidth(line) - containerIndentAt(lines, index, context) <= MOST_INDENT
  )
}

/** The first line from the given one on at which a table may start; -1 when there is none. */
export function findNextTableStart(lines: readonly string[], first = 0): number {
  const context = createLineContext()
  for (let index = first; index < lines.length; index++) if (isTableHeaderAt(lines, index, context)) return index
  return -1
}

/** The line after the table's last row. */
export function findTableEnd(
  lines: readonly string[],
  first: number,
  context: LineContext = createLineContext(),
): number {
  const container = containerIndentAt(lines, first, context)
  let end = Math.min(first + 2, lines.length)
  while (end < lines.length && isTableBodyLine(lines[end] ?? '', container)) end++
  return end
}

/** Where the table starts that runs up to the end of these lines; the end when none does. */
export function findTrailingTableStart(lines: readonly string[], end = lines.length): number {
  const isTableLine = (line = '') => startsWithPipe(line) || isTableBodyLine(line.trimStart())
  const walkBack = (from: number) => {
    let start = from
    while (start > 0 && isTableLine(lines[start - 1])) start--
    return start
  }
  let start = walkBack(end)
  if (
    start === end &&
    end >= 2 &&
    isLooseDelimiterRow(lines[end - 1]) &&
    isTableBodyLine((lines[end - 2] ?? '').trimStart())
  ) {
    start = walkBack(end - 1)
  }
  for (let index = start; index < end; index++) {
    if (startsWithPipe(lines[index] ?? '') || (index < end - 1 && isLooseDelimiterRow(lines[index + 1]))) return index
  }
  return end
}
