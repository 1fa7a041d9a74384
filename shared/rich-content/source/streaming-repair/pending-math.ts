import { findCodeRanges, openInlineCodeStart } from '../code-ranges'
import { isEscaped } from '../code-ranges/escapes'
import {
  displayMathPairs,
  findInlineMathClose,
  isProseBehindDollar,
  looksLikeMathToken,
  mayPrecedeTex,
  provisionalMathStart,
} from '../math-delimiters'
import { isInFence, lastLineStart, type RepairHandler } from './places'

const PAIRS = [
  { opener: '\\[', closer: '\\]' },
  { opener: '\\(', closer: '\\)' },
] as const

const BLANK_LINE = /\n[ \t]*\n/

/** Where the last pair stands that has opened and may still close; nothing when there is none. */
function openPairStart(text: string, { opener, closer }: (typeof PAIRS)[number]): number | undefined {
  const at = text.lastIndexOf(opener)
  // A formula never holds a blank line, so an older one holds nothing back any more.
  if (at === -1 || text.includes(closer, at) || BLANK_LINE.test(text.slice(at)) || isEscaped(text, at)) return undefined
  if (opener === '\\[' && !mayPrecedeTex(text[at - 1] ?? '')) return undefined
  return findCodeRanges(text).some(({ start, end }) => start <= at && at < end) ? undefined : at
}

/** A formula shows once it is whole. */
export const pendingMath: RepairHandler = {
  name: 'orvek-pending-math',
  priority: -1,
  handle(text) {
    const dollars = text.includes('$$') ? provisionalMathStart(text) : -1
    const starts = [dollars === -1 ? undefined : dollars, ...PAIRS.map((pair) => openPairStart(text, pair))]
    const at = Math.min(text.length, ...starts.filter((start) => start !== undefined))
    const code = at < text.length && text.includes('`') ? openInlineCodeStart(text) : -1
    return code !== -1 && code < at ? text : text.slice(0, at)
  },
}

interface LastLineMath {
  /** Where a single dollar sign stands that may still become a formula; -1 when there is none. */
  readonly open: number
  readonly formulas: readonly { readonly start: number; readonly end: number }[]
}

/** The formulas of the last line, as far as they have come. */
function readLastLine(text: string): LastLineMath {
  const formulas: { start: number; end: number }[] = []
  const done = (open: number): LastLineMath => ({ open, formulas })
  for (let at = lastLineStart(text); at < text.length; ) {
    const char = text[at]
    if (char === '\\') {
      const pair = PAIRS.find(({ opener }) => text.startsWith(opener, at))
      const closer = pair ? text.indexOf(pair.closer, at + 2) : -1
      const end = closer === -1 ? at + 2 : closer + 2
      if (closer !== -1) formulas.push({ start: at, end })
      at = end
    } else if (char === '`' || (char === '$' && text[at + 1] === '$')) {
      const mark = char === '`' ? '`' : '$$'
      const closer = text.indexOf(mark, at + mark.length)
      if (closer === -1) return done(-1)
      if (char === '$') formulas.push({ start: at, end: closer + 2 })
      at = closer + mark.length
    } else if (char === '$') {
      const end = findInlineMathClose(text, at)
      if (end === -1 && mayBecomeMath(text, at)) return done(at)
      if (end !== -1) formulas.push({ start: at, end })
      at = end === -1 ? at + 1 : end
    } else at++
  }
  return done(-1)
}

/** Whether the place in the last line lies in a formula that is whole. */
export const isInFormula = (text: string, at: number): boolean =>
  readLastLine(text).formulas.some(({ start, end }) => start <= at && at < end)

/** Behind a dollar sign no price begins so, unless words soon follow. */
const FORMULA_START = /^[([|-](?!.*[A-Za-z]{3})/

const isInDisplayMath = (text: string, at: number) =>
  text.includes('$$') && [...displayMathPairs(text)].some(([opener, closer]) => opener < at && at < closer)

function mayBecomeMath(text: string, dollar: number): boolean {
  const rest = text.slice(dollar + 1)
  const looksLikeMath =
    rest === '' ||
    FORMULA_START.test(rest) ||
    (!/^\s/.test(rest) && looksLikeMathToken(rest.trimEnd()) && !isProseBehindDollar(rest))
  return looksLikeMath && !isInFence(text, dollar) && !isInDisplayMath(text, dollar)
}

const MARKS_BEFORE = /^[ \t>]*(?:(?:[-*+]|\d{1,9}[.)])[ \t]+)*/

/** Where a formula begins that so far has its line to itself, and would be set large; -1 when there is none. */
function loneFormula(text: string, { formulas }: LastLineMath): number {
  const lineStart = lastLineStart(text)
  const [formula, ...others] = formulas
  if (!formula || others.length > 0 || text.slice(formula.end).trim() !== '') return -1
  return formula.start === lineStart + (MARKS_BEFORE.exec(text.slice(lineStart))?.[0].length ?? 0) ? formula.start : -1
}

export const pendingInlineMath: RepairHandler = {
  name: 'orvek-pending-inline-math',
  priority: 2,
  handle(text) {
    if (!text.includes('$', lastLineStart(text))) return text
    const line = readLastLine(text)
    const at = line.open === -1 ? loneFormula(text, line) : line.open
    return at === -1 || isInFence(text, at) || isInDisplayMath(text, at) ? text : text.slice(0, at)
  },
}
