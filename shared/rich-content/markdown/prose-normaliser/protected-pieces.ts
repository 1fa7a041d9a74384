import { findCodeRanges } from '@quendal/rich-content/code-ranges'
import {
  displayMathPairs,
  findInlineMathClose,
  looksLikeInlineTex,
  standsAlone,
} from '@quendal/rich-content/math-delimiters'
import { NextPlaces } from '@quendal/rich-content/next-places'

interface Piece {
  readonly start: number
  readonly end: number
}

const BLANK_LINE = /\n[ \t]*\n/

/**
 * The `$$` in a line of its own that closes the one at the place, which has such a line too. The parser takes what stands
 * between them for a formula, whatever that looks like: many have lines that begin with a plus or minus.
 */
function blockCloser(text: string, opener: number): number | undefined {
  if (!text.startsWith('$$', opener) || !standsAlone(text, opener)) return undefined
  const closer = text.indexOf('$$', opener + 2)
  return closer !== -1 && standsAlone(text, closer) ? closer : undefined
}

/** The code spans and formulas of a text that holds no fences. Repairs would change what they mean. */
export function protectedPieces(text: string): Piece[] {
  if (!/[`$\\]/.test(text)) return []
  const code = findCodeRanges(text)
  const displays = text.includes('$$') ? displayMathPairs(text) : new Map<number, number>()
  const places = new NextPlaces(text)
  const pieces: Piece[] = []

  function endOf(at: number, nextCode: Piece | undefined): number {
    if (nextCode?.start === at) return nextCode.end
    if (text[at] === '$') {
      const closer = displays.get(at) ?? blockCloser(text, at)
      return closer === undefined ? findInlineMathClose(text, at) : closer + 2
    }
    const bracket = text[at] === '\\' ? text[at + 1] : undefined
    if (bracket !== '[' && bracket !== '(') return -1
    const closer = places.of(bracket === '[' ? '\\]' : '\\)', at + 2)
    const tex = text.slice(at + 2, closer)
    if (closer === text.length || BLANK_LINE.test(tex)) return -1
    return bracket === '(' || looksLikeInlineTex(tex, text[at - 1]) ? closer + 2 : -1
  }

  for (let at = 0, index = 0; at < text.length; ) {
    while ((code[index]?.start ?? text.length) < at) index++
    const end = '`$\\'.includes(text[at] ?? ' ') || code[index]?.start === at ? endOf(at, code[index]) : -1
    if (end > at) {
      pieces.push({ start: at, end })
      at = end
    } else at += text[at] === '\\' || text.startsWith('$$', at) ? 2 : 1
  }
  return pieces
}
