import { isTableDelimiterRow, splitOnPipes, splitTableCells } from '@quendal/rich-content/pipe-tables'
import { TableWriteRefused } from './refused'

/** A row's line in its pieces, each with the white space that it is written with. */
interface RowLayout {
  /** What stands before the first pipe; nothing when the row starts with a cell. */
  readonly edge?: string
  readonly cells: readonly string[]
  /** What stands after the last pipe; nothing when the row ends with a cell. */
  readonly tail?: string
  /** A carriage return at the line's end. */
  readonly lineEnd: string
}

/** Whether a table's rows begin and end with pipes. */
export interface PipeStyle {
  readonly leading: boolean
  readonly trailing: boolean
}

const PIPES_AROUND: PipeStyle = { leading: true, trailing: true }

const isBlank = (text: string | undefined) => text?.trim() === ''

export const lineEndOf = (line: string) => (line.endsWith('\r') ? '\r' : '')

export function layoutOf(line: string): RowLayout {
  const lineEnd = lineEndOf(line)
  const cells = splitOnPipes(lineEnd ? line.slice(0, -1) : line)
  const edge = cells.length > 1 && isBlank(cells[0]) ? cells.shift() : undefined
  const tail = cells.length > 1 && isBlank(cells.at(-1)) ? cells.pop() : undefined
  return { edge, cells, tail, lineEnd }
}

export const lineOf = ({ edge, cells, tail, lineEnd }: RowLayout): string =>
  [...(edge === undefined ? [] : [edge]), ...cells, ...(tail === undefined ? [] : [tail])].join('|') + lineEnd

export function pipeStyleOf(line: string): PipeStyle {
  const { edge, tail } = layoutOf(line)
  return { leading: edge !== undefined, trailing: tail !== undefined }
}

/** A blank cell at either end of a row needs a pipe outside of it, or it would be none. */
export function withPipesAround(layout: RowLayout): RowLayout {
  const { cells, edge = '', tail = '' } = layout
  const needsPipes = cells.length === 1 || isBlank(cells[0]) || isBlank(cells.at(-1))
  return needsPipes ? { ...layout, edge, tail } : layout
}

/** The text as it can stand in a cell: on one line, its pipes with a backslash. */
const escapeCell = (text: string): string =>
  text
    .replace(/(?:(?<! ) {2,}|\\)?\r?\n/g, '<br>')
    .replace(/(?<!\\)(\\*)\|/g, (pipe, slashes: string) => (slashes.length % 2 === 0 ? `${slashes}\\|` : pipe))
    .trim()

/** Whether a pipe right after the text would lose its meaning. */
const endsInEscape = (text: string) => (/(?<!\\)\\*$/.exec(text)?.[0].length ?? 0) % 2 === 1

/** The cell with another text, and the white space that it had. */
export function cellWith(raw: string, text: string): string {
  const next = escapeCell(text)
  const before = isBlank(raw) ? raw.slice(0, 1) : raw.slice(0, raw.length - raw.trimStart().length)
  const after = isBlank(raw) ? raw.slice(1) || before : raw.slice(raw.trimEnd().length)
  return before + next + (after === '' && endsInEscape(next) ? ' ' : after)
}

function checkRow(line: string, expected: readonly string[]): string {
  const read = splitTableCells(line)
  const isSame = read.length <= expected.length && expected.every((cell, index) => cell === (read[index] ?? ''))
  if (isSame) return line
  throw new TableWriteRefused(line, `expected ${JSON.stringify(expected)}, would read ${JSON.stringify(read)}`)
}

export function freshRow(texts: readonly string[], { leading, trailing }: PipeStyle = PIPES_AROUND): string {
  const cells = texts.map(escapeCell)
  const last = cells.at(-1) ?? ''
  const start = leading || !isTableDelimiterRow(`|${cells.join('|')}|`) ? '| ' : ''
  const end = trailing || last === '' || endsInEscape(last) ? ' |' : ''
  return checkRow(start + cells.join(' | ') + end, cells)
}

const padded = (cells: readonly string[], length: number, further: readonly string[] = []) =>
  Array.from({ length: Math.max(length, cells.length) }, (_, index) => cells[index] ?? further[index] ?? '')

/** Puts the new texts into the row's line. Its further cells stay. */
export function rewriteRow(line: string, texts: readonly string[]): string {
  const old = splitTableCells(line)
  const current = padded(old, texts.length)
  const next = padded(texts, old.length, old)
  const isChanged = (index: number) => next[index] !== current[index]
  if (!next.some((_, index) => isChanged(index))) return line

  const { edge, cells, tail, lineEnd } = layoutOf(line)
  const written = [...cells]
  for (const [index, text] of next.entries()) {
    if (!isChanged(index)) continue
    while (written.length <= index) written.push(' ')
    written[index] = cellWith(written[index] ?? ' ', text)
  }
  const needsEdge = edge === undefined && (isChanged(0) || isBlank(written[0]))
  if (needsEdge && !/^\s/.test(written[0] ?? '')) written[0] = ` ${written[0]}`
  if (tail === undefined && written.at(-1) === '') written[written.length - 1] = ' '
  const needsTail = tail === undefined && (isBlank(written.at(-1)) || written.length > cells.length)
  const row = lineOf({ edge: needsEdge ? '' : edge, cells: written, tail: needsTail ? '' : tail, lineEnd: '' })
  const expected = next.map((text, index) => (isChanged(index) ? escapeCell(text) : text))
  return checkRow(row, expected) + lineEnd
}
