import { BARE_TEX_COMMANDS, wrapBareTex } from '@quendal/rich-content/bare-tex'
import { displayMathBlock } from '@quendal/rich-content/math-notation/normalize-math-delimiters'

/** A text among whose words formulas may stand without any signs around them. */
export const proseWithMath = (text: string): string => wrapBareTex(text, { powers: true })

/** A formula in one line, without the signs that some writers put around it all the same. */
export function bareFormula(tex: string): string {
  const bare = tex.trim().replace(/^(?:\$\$?|\\\[|\\\()|(?:\$\$?|\\\]|\\\))$/g, '')
  return bare.replace(/\s*[\r\n]\s*/g, ' ').trim()
}

export const formulaBlock = (tex: string): string => displayMathBlock(bareFormula(tex))

/** Signs of math among other things. */
const HAS_SIGNS = /\\\([^\n]*?\\\)|\$[^$]+\$/

/** Whether a formula is a sentence with formulas in it. */
export const isSentence = (tex: string): boolean => HAS_SIGNS.test(bareFormula(tex))

const N_COMMANDS = [...BARE_TEX_COMMANDS, 'not', 'nexists', 'nmid', 'nleq', 'ngeq', 'nsubseteq', 'nparallel', 'newline']
  .filter((name) => name.startsWith('n'))
  .map((name) => name.slice(1))
/** A line break that somebody wrote as `\n`, and no command such as `\neq`. */
const WRITTEN_BREAK = new RegExp(`\\\\n(?!(?:${N_COMMANDS.join('|')})(?![A-Za-z]))`)

/** A word that stands by itself in a text without any TeX. As a formula its letters would run into the next ones. */
const hasPlainWords = (text: string) => !/[\\^_]/.test(text) && /(?<!\S)\p{L}{2,}(?![^\s.,;:!?])/u.test(text)

/** An answer is either one formula, which has none, or prose in these lines. */
export function answerLines(answer: string): readonly string[] | undefined {
  const isProse = HAS_SIGNS.test(answer) || WRITTEN_BREAK.test(answer) || hasPlainWords(answer)
  return isProse ? answer.split(WRITTEN_BREAK) : undefined
}
