import { quoteMarkersOf } from './containers'
import { scanFences } from './fence-scan'
import { type FenceOpener, FenceReader, parseFenceOpener } from './fences'
import { linesOf } from './lines'

export interface FencedCode {
  readonly opener: FenceOpener
  readonly body: string
  readonly closed: boolean
}

const LIST_MARKER = /^ *(?:[-*+]|\d{1,9}[.)])(?: |(?=\t)|$)/

const openerIn = (line: string): FenceOpener | null =>
  parseFenceOpener(line.slice(quoteMarkersOf(line).length).replace(LIST_MARKER, ''))

/** Whether a line by itself opens a fence, also behind the marks of quotes and of a list item. */
export const beginsFence = (line: string): boolean => /```|~~~/.test(line) && openerIn(line) !== null

/** The parts of one fence, which may stand in quotes and in a list item; nothing for any other text. */
export function splitFencedCode(text: string): FencedCode | null {
  const [first = '', ...rest] = text.split('\n').map((line) => line.replace(/\r$/, ''))
  const opener = openerIn(first)
  if (!opener) return null

  const quotes = quoteMarkersOf(first).count
  const lines = rest.map((line) => line.slice(quoteMarkersOf(line, quotes).length))
  const last = lines.at(-1)
  const closed = last !== undefined && new FenceReader(opener, { nesting: false }).feed(last)
  if (!closed) return { opener, body: lines.join('\n'), closed }
  const glued = opener.char === '`' ? last.slice(0, last.indexOf('```')) : ''
  const body = [...lines.slice(0, -1), ...(/\S/.test(glued) ? [glued] : [])]
  return { opener, body: body.join('\n'), closed }
}

export type FenceLineRole = 'prose' | 'open' | 'body' | 'close'

/** What each line of the text is to its fences. */
export function fenceLineRoles(text: string): FenceLineRole[] {
  const roles = new Array<FenceLineRole>(linesOf(text).starts.length).fill('prose')
  for (const { openerLine, lastLine, closed } of scanFences(text).fences) {
    roles.fill('body', openerLine, lastLine + 1)
    if (closed) roles[lastLine] = 'close'
    roles[openerLine] = 'open'
  }
  return roles
}
