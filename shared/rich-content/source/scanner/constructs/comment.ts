import type { InlineDetector } from '../paragraph'
import { type Detector, island, type SourceScanner } from '../scanner'

const OPENER = '<!--'
const CLOSER = '-->'
const ANCHOR = /^<!--@a:([\w-]+)-->$/
const LONGEST_INLINE_ANCHOR = 64

/** Where the comment ends that begins at the offset; -1 when it doesn't. */
function commentEnd(scanner: SourceScanner, at: number): number {
  const closer = scanner.next(CLOSER, at + OPENER.length)
  return closer === -1 ? -1 : closer + CLOSER.length
}

/** The name of the place that the comment marks; nothing when it is any other. */
const anchorId = (scanner: SourceScanner, at: number, end: number): string | undefined =>
  ANCHOR.exec(scanner.text.slice(at, end))?.[1]

export const blockComment: Detector = (scanner, { start, bodyStart, line, lineEnd, body }) => {
  if (!body.startsWith(OPENER)) return undefined
  const end = commentEnd(scanner, bodyStart)
  if (end === -1) return scanner.openIsland('html_comment', start)
  const id = anchorId(scanner, bodyStart, end)
  if (id === undefined) return island('html_comment', start, end)
  if (!scanner.isBlank(end, lineEnd)) return undefined
  // Words may still follow on its line.
  return scanner.isOpenTail(line) ? scanner.openIsland('anchor', start, { id }) : island('anchor', start, end, { id })
}

export const inlineComment: InlineDetector = (scanner, at, { to }) => {
  if (!scanner.text.startsWith(OPENER, at)) return undefined
  const end = commentEnd(scanner, at)
  if (end === -1) return { breakIsland: scanner.openIsland('html_comment', at) }
  const id = end - at <= LONGEST_INLINE_ANCHOR ? anchorId(scanner, at, end) : undefined
  const [type, meta] = id === undefined ? (['html_comment', {}] as const) : (['anchor', { id }] as const)
  return end > to ? { breakIsland: scanner.spill(type, at, end, to, meta) } : { island: island(type, at, end, meta) }
}
