import { openInlineCodeStart } from '../code-ranges'
import { displayMathPairs, provisionalMathStart } from '../math-delimiters'
import type { SourceScanner } from './scanner'

/** With a backtick behind other text, a last line that looks like the start of a fence is none. */
const NO_FENCE = 'a`'

/** Each could turn what stands before it into code, or a dollar sign into two. */
const CONTINUATIONS = ['`', '``', '```', '~~~', '$', NO_FENCE]

/** From where on an arriving text is prose for now, since display math may still begin there, or turn out to be none. */
export function provisionalStart({ text, mathPairs }: SourceScanner): number {
  if (!text.includes('$$')) return Number.POSITIVE_INFINITY
  const undecided: number[] = [provisionalMathStart(text)]

  for (const code of [openInlineCodeStart(text), openInlineCodeStart(text + NO_FENCE)]) {
    if (code === -1) continue
    undecided.push(text.indexOf('$$', code))
    for (const [opener, closer] of mathPairs) if (closer >= code) undecided.push(opener)
  }

  for (const continuation of CONTINUATIONS) {
    const later = displayMathPairs(text + continuation)
    for (const [opener, closer] of mathPairs) if (later.get(opener) !== closer) undecided.push(opener)
    for (const [opener, closer] of later) {
      if (closer + 2 <= text.length && mathPairs.get(opener) !== closer) undecided.push(opener)
    }
  }
  return undecided.reduce((first, at) => (at === -1 ? first : Math.min(first, at)), Number.POSITIVE_INFINITY)
}
