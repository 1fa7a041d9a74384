// The last line while its first signs don't yet tell what block it begins.

import { fenceSigns } from '../code-ranges'
import { scanFences } from '../code-ranges/fence-scan'
import { isInFence, lastLineStart, type RepairHandler } from './places'

/** Answers write the indent of prose in blanks that stay. */
const BLANKS = String.raw`[ \t\u00a0]*`
/**
 * The marks of lists and quotes, with nothing behind them but what may become another one, a heading, a rule, an underline or a
 * definition. */
const ONLY_MARKS = new RegExp(
  String.raw`^(?:${BLANKS}(?:>|[-+*](?=\s|$)|\d{1,9}[.)](?=\s|$)))*${BLANKS}(?:(?:\d{1,9}|-+|=+|#{1,6}|:)${BLANKS})?$`,
)
const ITEM_MARKS = /^.*(?:[-+*]|\d[.)])[ \t]+/

/**
 * A lone dash below words would make a heading of them, and digits would stand there as words before they count an item.
 * Behind a blank line an item may show before its first letter.
 */
export const pendingListMark: RepairHandler = {
  name: 'orvek-pending-list-mark',
  // After everything that may take the words off an item.
  priority: 201,
  handle(text) {
    const start = lastLineStart(text)
    const line = text.slice(start)
    if (line.trim() === '' || !ONLY_MARKS.test(line)) return text
    const isBelowBlank = start === 0 || /(?:^|\n)[ \t]*\n$/.test(text.slice(0, start))
    const shown = isBelowBlank ? (ITEM_MARKS.exec(line)?.[0].length ?? 0) : 0
    return isInFence(text, start) ? text : text.slice(0, start + shown)
  },
}

/** The same before the library, which would not look for open marks behind such a line. */
export const pendingLastLine: RepairHandler = { ...pendingListMark, name: 'orvek-pending-last-line', priority: 7 }

/** Nor does an item show before anything of it has come, which may be another sign of a rule. */
export const pendingItem: RepairHandler = {
  name: 'orvek-pending-item',
  priority: -4,
  handle(text) {
    const start = lastLineStart(text)
    const line = text.slice(start)
    return line.trim() !== '' && ONLY_MARKS.test(line) && !isInFence(text, start) ? text.slice(0, start) : text
  },
}

const FENCE_SIGNS = /^[ \t>]*(`+|~+)$/

/** The line that opens code, until its language is whole, and the signs that may close it. */
export const pendingFence: RepairHandler = {
  name: 'orvek-pending-fence',
  priority: -3,
  handle(text) {
    const start = lastLineStart(text)
    const line = text.slice(start)
    const signs = FENCE_SIGNS.exec(line)?.[1]
    if (signs === undefined && !/```|~~~/.test(line)) return text
    const { fences, endsInFence } = scanFences(text)
    const fence = endsInFence ? fences.at(-1) : undefined
    if (!fence) return text
    const opening = fenceSigns(fence.opener)
    if (fence.start >= start) return text.slice(0, start + line.indexOf(opening))
    return signs !== undefined && opening.startsWith(signs) ? text.slice(0, start) : text
  },
}
