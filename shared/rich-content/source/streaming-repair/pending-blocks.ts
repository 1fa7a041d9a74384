import {
  findTrailingTableStart,
  isTableDelimiterRow,
  splitOnPipes,
  splitTableCells,
  startsWithPipe,
} from '../pipe-tables'
import { isInFence, isInLineCode, lastLineStart, type RepairHandler } from './places'
import { atxHeadingLevel, stripPendingHeadingId, trimTrailingBlanks } from './tails'

export const pendingHeadingId: RepairHandler = {
  name: 'orvek-pending-heading-id',
  priority: -2,
  handle(text) {
    const start = lastLineStart(text)
    if (text.endsWith('{') && atxHeadingLevel(text.slice(start)) !== -1 && !isInFence(text, start)) {
      return trimTrailingBlanks(text.slice(0, -1))
    }
    const heading = text.includes('{#', start) ? stripPendingHeadingId(text.slice(start)) : undefined
    return heading === undefined || isInFence(text, start) ? text : text.slice(0, start) + heading
  },
}

const OPENING_TAG = /(?:<|&lt;)(thinking|think|reasoning)(?:>|&gt;)/g

/** What a model thinks is shown once the thought is over. */
export const pendingReasoningSpan: RepairHandler = {
  name: 'orvek-pending-reasoning-span',
  priority: 1,
  handle(text) {
    /** Where each kind of closing tag stands last. */
    const lastClosers = new Map<string, number>()
    for (const { 1: name = '', index } of text.matchAll(OPENING_TAG)) {
      let closer = lastClosers.get(name)
      if (closer === undefined) {
        closer = Math.max(text.lastIndexOf(`</${name}>`), text.lastIndexOf(`&lt;/${name}&gt;`))
        lastClosers.set(name, closer)
      }
      if (closer < index && !isInFence(text, index) && !isInLineCode(text, index)) {
        return trimTrailingBlanks(text.slice(0, index))
      }
    }
    return text
  },
}

const CALLOUT_MARKER = /^[ \t]{0,3}>[ \t]*\[![A-Za-z-]+\][+-]?[ \t]*$/
const TITLED_CALLOUT = /^([ \t]{0,3}>[ \t]*\[![A-Za-z-]+\][+-]?)[ \t]+\S/
const BLOCK_MARKER_SO_FAR = [/^[ \t]{0,3}::/, /^[ \t]{0,3}>[ \t]*\[!?[^\]]*\]?[+-]?$/, /^(?:!!!|\?\?\?\+?)/, /^\*\[/]

/** The line that opens a directive, a callout or an admonition, or that defines an abbreviation. */
export const pendingBlockMarker: RepairHandler = {
  name: 'orvek-pending-block-marker',
  priority: 2,
  handle(text) {
    const start = lastLineStart(text)
    const line = text.slice(start)
    // A callout's own title takes the place of its kind's name, so it shows once it is whole.
    const titled = TITLED_CALLOUT.exec(line)?.[1]
    if (titled !== undefined) return isInFence(text, start) ? text : text.slice(0, start) + titled
    const isMarker = !CALLOUT_MARKER.test(line) && BLOCK_MARKER_SO_FAR.some((marker) => marker.test(line))
    return isMarker && !isInFence(text, start) ? text.slice(0, start) : text
  },
}

const TASK_BOX_SO_FAR = /^[ \t]*(?:[-*+]|\d{1,9}[.)])[ \t]+(\[[ xX]?(?:\][ \t]*)?)$/

/** Without this the `x` of a done task would show as its first letter. */
export const pendingTaskBox: RepairHandler = {
  name: 'orvek-pending-task-box',
  priority: 0,
  handle(text) {
    const start = lastLineStart(text)
    const box = TASK_BOX_SO_FAR.exec(text.slice(start))?.[1]
    return box === undefined || isInFence(text, start) ? text : text.slice(0, -box.length)
  },
}

/** Whether each column of the header has its cell, closed by a pipe. A further cell that begins takes nothing back. */
const isRowWhole = (row: string, header: string) =>
  splitOnPipes(row.trimStart()).length - 2 >= splitTableCells(header).length

const QUOTE_MARK = /^[ \t]*>[ \t]?/

/** The lines of the quote that the text ends in, without its marks; none when it ends in no quote. */
function quotedLines(lines: readonly string[]): string[] {
  const last = lines.at(-1) === '' ? lines.length - 1 : lines.length
  const first = lines.findLastIndex((line, index) => index < last && !QUOTE_MARK.test(line)) + 1
  return first === last ? [] : lines.slice(first).map((line) => line.replace(QUOTE_MARK, ''))
}

/** Only whole lines of a table are held back, so the quote's own lines are cut by their number. */
function withoutOpenTable(lines: readonly string[], quoted: readonly string[]): string {
  const inside = quoted.join('\n')
  const shown = pendingTable.handle(inside)
  if (shown === inside) return lines.join('\n')
  const endsInBreak = shown === '' || shown.endsWith('\n')
  const count = shown.split('\n').length - (endsInBreak ? 1 : 0)
  return [...lines.slice(0, lines.length - quoted.length + count), ...(endsInBreak ? [''] : [])].join('\n')
}

/** A table shows once its second row says so, and each row once it is whole. */
export const pendingTable: RepairHandler = {
  name: 'orvek-pending-table',
  priority: 3,
  handle(text) {
    const lines = text.split('\n')
    const quoted = quotedLines(lines)
    if (quoted.length > 0) return withoutOpenTable(lines, quoted)
    // Behind a header's own line break its second row is still to come.
    const isBetweenRows = lines.at(-1)?.trim() === '' && startsWithPipe(lines.at(-2) ?? '')
    if (isBetweenRows) lines.pop()
    const first = findTrailingTableStart(lines)
    if (first === lines.length || (isBetweenRows && first < lines.length - 1)) return text
    const start = lines.slice(0, first).reduce((sum, line) => sum + line.length + 1, 0)
    if (isInFence(text, start)) return text

    const [header = '', delimiters, ...rows] = lines.slice(first)
    if (!header.includes('|') && !delimiters?.includes('|')) return text
    const isWhole =
      delimiters !== undefined &&
      isTableDelimiterRow(delimiters) &&
      splitTableCells(delimiters).length === splitTableCells(header).length &&
      (rows.length > 0 || delimiters.trimEnd().endsWith('|') || !startsWithPipe(header))
    // A header without a pipe in front has shown as words already.
    if (!isWhole) return text.slice(0, startsWithPipe(header) ? start : start + header.length + 1)
    const isRowOpen = rows.length > 0 && startsWithPipe(header) && !isRowWhole(rows.at(-1) ?? '', header)
    return isRowOpen ? text.slice(0, lastLineStart(text) - 1) : text
  },
}
