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

/** Formulas that are marked as such, anywhere in a text. */
const HAS_SIGNS = /\\\([^\n]*?\\\)|\$[^$]+\$/

const COMMANDS = /\\[A-Za-z]+\s*(?:\{[^{}]*\})?/g
/** Two words in a row, or a word that joins formulas. Drawn as a formula, they would lose the blanks between them. */
const WORDS = /(?<!\S)(?:(?:and|if|is|or)(?!\S)|\p{L}{2,} +\p{L}{3,}(?![^\s.,;:!?]))/iu

/** Whether a formula is a sentence with formulas in it. */
export function isSentence(tex: string): boolean {
  const bare = bareFormula(tex)
  return (
    HAS_SIGNS.test(bare) ||
    bare.includes('$') ||
    (!bare.includes('\\begin') && WORDS.test(bare.replace(COMMANDS, '\\')))
  )
}

const N_COMMANDS = [...BARE_TEX_COMMANDS, 'not', 'nexists', 'nmid', 'nleq', 'ngeq', 'nsubseteq', 'nparallel', 'newline']
  .filter((name) => name.startsWith('n'))
  .map((name) => name.slice(1))
/** A line break that somebody wrote as `\n`, and no command such as `\neq`. */
const WRITTEN_BREAK = new RegExp(`\\\\n(?!(?:${N_COMMANDS.join('|')})(?![A-Za-z]))`)

/** A text without any TeX that has a word in it. Drawn as a formula, it would lose its blanks. */
const hasPlainWords = (text: string) => !/[\\^_]/.test(text) && /(?<!\S)\p{L}{2,}(?![^\s.,;:!?])/u.test(text)

const PAIRS = [
  ['{', '}'],
  ['\\(', '\\)'],
] as const
const countOf = (text: string, sign: string) => text.split(sign).length - 1

const isWhole = (line: string): boolean =>
  countOf(line, '$') % 2 === 0 && PAIRS.every(([opener, closer]) => countOf(line, opener) === countOf(line, closer))

/** The lines of an answer. A formula that goes on over all of them stays in one piece. */
function linesOf(answer: string): readonly string[] {
  const lines = answer.split(/\r?\n/).filter((line) => line.trim() !== '')
  const goesOn = /\\begin|\\\\|\\\[|\$\$/.test(answer) || !lines.every(isWhole)
  return goesOn ? [answer] : lines
}

/** The lines of an answer in prose; nothing when the answer is a single formula. */
export function answerLines(answer: string): readonly string[] | undefined {
  const lines = linesOf(answer)
  const isProse = (text: string) => HAS_SIGNS.test(text) || isSentence(text) || hasPlainWords(text)
  if (lines.length === 1 && !isProse(answer) && !WRITTEN_BREAK.test(answer)) return undefined
  return lines
    .flatMap((line) => line.split(WRITTEN_BREAK))
    .map((line) => (/[\\^_]/.test(line) && !isProse(line) ? `\\(${line.trim()}\\)` : line))
}
