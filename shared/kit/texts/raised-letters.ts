// Letters that stand higher or lower by themselves, for texts without looks: there 10² would else read as 102.

const SIGNS = '0123456789+−=()ni'
const RAISED = new Map(Array.from(SIGNS, (sign, index) => [sign, '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁿⁱ'[index]]))
const LOWERED = new Map(Array.from(SIGNS.slice(0, -2), (sign, index) => [sign, '₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎'[index]]))

function written(text: string, letters: ReadonlyMap<string, string | undefined>): string | undefined {
  const signs = Array.from(text.replaceAll('-', '−'), (sign) => letters.get(sign))
  return signs.includes(undefined) ? undefined : signs.join('')
}

/** The text in raised letters; nothing where one of them has none. */
export const raisedLetters = (text: string): string | undefined => written(text, RAISED)

/** The text in lowered letters; nothing where one of them has none. */
export const loweredLetters = (text: string): string | undefined => written(text, LOWERED)

/** A power that has no raised letters. */
const POWER = /^[-−]?\d+[./]\d+$/

/** The raised words as a text without looks has them: raised letters, or a mark before a power that has none. */
export const raisedWords = (words: string): string =>
  raisedLetters(words) ?? (POWER.test(words) ? `^(${words})` : words)
