/*
 * Finds math between dollar signs and between TeX brackets, as blocks and inside paragraphs. Pairs
 * of `$$` come from `scanner.mathPairs`, which leads from the offset of an opener to that of its
 * closer, while single dollars and brackets are matched on demand. `mathBlock` takes a pair with
 * nothing else behind it on its last line, and `dollarMath` takes one met inside a paragraph, even
 * if it reaches beyond.
 */
import { indexFrom } from '../../code-ranges/positions'
import { findInlineMathClose, INLINE_MATH_REACH, mayPrecedeTex, TEX_IN_BRACKETS } from '../../math-delimiters'
import type { InlineDetector } from '../paragraph'
import { type Detector, island, type SourceScanner } from '../scanner'

const SIGNS = '$$'

/** Display math that shares none of its lines. */
export const mathBlock: Detector = (scanner, { start, bodyStart }) => {
  const closer = scanner.mathPairs.get(bodyStart)
  if (closer === undefined) return undefined
  const end = closer + SIGNS.length
  const lastLine = scanner.lineOf(closer)
  if (!scanner.isBlank(end, scanner.contentEnd(lastLine))) return undefined
  const meta = { delimiter: SIGNS } as const
  return scanner.isOpenTail(lastLine)
    ? scanner.openIsland('math_block', start, meta)
    : island('math_block', start, end, meta)
}

/** Where the text shows that it is TeX: the starts and the ends of such signs. */
function texSigns({ text }: SourceScanner) {
  // `matchAll` throws on a pattern without the `g` flag. Matches come in order and don't overlap,
  // so both lists ascend.
  const signs = Array.from(text.matchAll(new RegExp(TEX_IN_BRACKETS, 'g')))
  return { starts: signs.map(({ index }) => index), ends: signs.map(({ index, 0: sign }) => index + sign.length) }
}

/** `\\(…\\)`, and `\\[…\\]` when it holds TeX. */
export const bracketMath: InlineDetector = (scanner, at, { to }) => {
  const opener = scanner.text.slice(at, at + 2)
  if (opener !== '\\(' && opener !== '\\[') return undefined
  const closer = scanner.next(opener === '\\(' ? '\\)' : '\\]', at + 2)
  if (closer === -1 || closer + 2 > to) return scanner.paragraphMayGrow(to) ? { isUndecided: true } : undefined
  const holdsTex = () => {
    const { starts, ends } = scanner.table(texSigns)
    // Only the first sign behind the opener matters, since later ones end later. A sign from 12 to
    // 17 counts for a closer at 20 but not for one at 15, and no sign at all gives infinity.
    return (ends[indexFrom(starts, at + 2)] ?? Number.POSITIVE_INFINITY) <= closer
  }
  const isMath = opener === '\\(' || (mayPrecedeTex(scanner.text.charAt(at - 1)) && holdsTex())
  return isMath ? { island: island('math_inline', at, closer + 2, { delimiter: opener }) } : undefined
}

/** `$$…$$` and `$…$`. */
export const dollarMath: InlineDetector = (scanner, at, { to }) => {
  if (!scanner.text.startsWith(SIGNS, at)) {
    const end = findInlineMathClose(scanner.text, at, to)
    scanner.tick(end === -1 ? Math.min(to - at, INLINE_MATH_REACH) : end - at)
    return end === -1 ? undefined : { island: island('math_inline', at, end, { delimiter: '$' }) }
  }
  const closer = scanner.mathPairs.get(at)
  // Skips both signs, so that the second isn't tried as a single `$`.
  if (closer === undefined) return { to: at + SIGNS.length }
  const end = closer + SIGNS.length
  const meta = { delimiter: SIGNS } as const
  // A closer below the paragraph makes a block, which ends the paragraph early.
  return end > to
    ? { breakIsland: scanner.spill('math_block', at, end, to, meta) }
    : { island: island('math_inline', at, end, meta) }
}
