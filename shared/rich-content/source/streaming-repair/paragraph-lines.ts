// The library closes emphasis only in the line in which it has begun. Writers break their lines anywhere in a paragraph.

import { beginsFence } from '../code-ranges'
import { isThematicBreak } from '../thematic-break'
import { isInFence, lastLineStart, openLineEnd, type RepairHandler } from './places'

/** White space to the library, as marks behind it begin a word. No text has it. */
const LINE_BREAK = '\v'

const BLOCK_START = /^\s*(?:[-+*](?:\s|$)|\d{1,9}[.)](?:\s|$)|#{1,6}(?:\s|$)|\||:{2}|<|$)/
const QUOTE_MARKS = /^[ \t]*(?:>[ \t]?)*/

/** Whether a line goes on with the paragraph of the one above. */
function goesOn(above: string, line: string): boolean {
  const [marks = '', marksAbove = ''] = [QUOTE_MARKS.exec(line)?.[0], QUOTE_MARKS.exec(above)?.[0]]
  const words = above.slice(marksAbove.length)
  const next = line.slice(marks.length)
  if (isThematicBreak(words.trim()) || isThematicBreak(next.trim())) return false
  if (beginsFence(words) || beginsFence(next)) return false
  const isSameQuote = marks.split('>').length === marksAbove.split('>').length
  return isSameQuote && /\S/.test(words) && !/^(?:#{1,6}\s|\|)/.test(words) && !BLOCK_START.test(next)
}

/** Makes one line of the last paragraph while the library reads it. */
export const hidesLineBreaks: RepairHandler = {
  name: 'orvek-hide-line-breaks',
  priority: 8,
  handle(text) {
    const end = openLineEnd(text)
    let start = lastLineStart(text.slice(0, end))
    if (start === 0 || isInFence(text, start)) return text
    let from = end
    for (let line = text.slice(start, end); start > 0; ) {
      const aboveStart = text.lastIndexOf('\n', start - 2) + 1
      const above = text.slice(aboveStart, start - 1)
      if (!goesOn(above, line)) break
      from = aboveStart
      start = aboveStart
      line = above
    }
    return text.slice(0, from) + text.slice(from, end).replaceAll('\n', LINE_BREAK) + text.slice(end)
  },
}

export const showsLineBreaks: RepairHandler = {
  name: 'orvek-show-line-breaks',
  priority: 76,
  handle: (text) => text.replaceAll(LINE_BREAK, '\n'),
}
