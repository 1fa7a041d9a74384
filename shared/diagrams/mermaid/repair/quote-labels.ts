import { closingIndex } from './labels'

interface Shape {
  readonly open: string
  readonly close: string
  /** What makes the label unsafe without quotes. */
  readonly unsafe: RegExp
  /** Right after the opening bracket these begin another shape. */
  readonly not?: string
}

const WITHIN_TWO = /[(){}[\]:;#&|]/

const SHAPES: readonly Shape[] = [
  { open: '([', close: '])', unsafe: WITHIN_TWO },
  { open: '[(', close: ')]', unsafe: WITHIN_TWO },
  { open: '[[', close: ']]', unsafe: WITHIN_TWO },
  { open: '{{', close: '}}', unsafe: WITHIN_TWO },
  { open: '[', close: ']', unsafe: /[(){}:;#&]/, not: '[(' },
  { open: '{', close: '}', unsafe: /[()[\]:;#&]/, not: '{' },
]

export const escapeQuotes = (text: string): string => text.replaceAll('"', '#quot;')

/** Where the shape closes that opens at `at`. A label with a lone quote or bracket ends at the first sign that could close it. */
function endOfLabel(line: string, at: number, close: string): number {
  const end = closingIndex(line, at) + 1 - close.length
  return line.startsWith(close, end) ? end : line.indexOf(close, at)
}

function quoteShape(line: string, { open, close, unsafe, not = '' }: Shape): string {
  let quoted = ''
  let copied = 0
  let at = line.indexOf(open)
  while (at !== -1) {
    const start = at + open.length
    const first = line[start] ?? ''
    let next = start
    if (/\w/.test(line[at - 1] ?? '') && first !== '"' && !(first && not.includes(first))) {
      const end = endOfLabel(line, at, close)
      // A closing bracket that is missing here is missing for all labels that follow.
      if (end === -1) break
      const label = line.slice(start, end)
      if (unsafe.test(label)) {
        quoted += `${line.slice(copied, start)}"${escapeQuotes(label.trim())}"`
        copied = end
      }
      next = end + close.length
    }
    at = line.indexOf(open, next)
  }
  return quoted + line.slice(copied)
}

/** Puts the labels of boxes in quotes where signs in them would be read as syntax. */
export const quoteUnsafeLabels = (line: string): string => SHAPES.reduce(quoteShape, line)

const LABEL_START = /[[({]"/g
/** A quote with the end of its box: after it the line ends, or goes on with an arrow. */
const LABEL_END = /"[\])}]+(?=\s*(?:$|[;&]|:::|[<ox]?(?:--|==|-\.|~~)))/g
const ANY_LABEL_END = /"[\])}]/g

/** Escapes the quotes inside quoted labels. */
export function escapeInnerQuotes(line: string): string {
  const ends = [...line.matchAll(LABEL_END)].map(({ index }) => index)
  const last = [...line.matchAll(ANY_LABEL_END)].at(-1)?.index ?? -1
  let escaped = ''
  let copied = 0
  let nextEnd = 0
  for (const { index } of line.matchAll(LABEL_START)) {
    const start = index + 2
    if (start < copied) continue
    while (nextEnd < ends.length && (ends[nextEnd] ?? 0) < start) nextEnd += 1
    const end = ends[nextEnd] ?? last
    if (end < start) break
    escaped += line.slice(copied, start) + escapeQuotes(line.slice(start, end))
    copied = end
  }
  return escaped + line.slice(copied)
}
