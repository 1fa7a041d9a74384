/** Most texts have nothing to fold, and tables search a great many. */
const PLAIN = /^[\0-~]*$/

/** Letters that are no other letter with a mark on it, as people write them who lack their keys. */
const OWN_LETTERS: Readonly<Record<string, string>> = { ł: 'l', ø: 'o', đ: 'd', ß: 'ss', æ: 'ae', œ: 'oe', ı: 'i' }
const OWN_LETTER = new RegExp(`[${Object.keys(OWN_LETTERS).join('')}]`, 'g')

/** In lower case and without accents. Names that differ in more than that are two names: "Masse" and "Maße". */
export const withoutAccents = (text: string): string =>
  (PLAIN.test(text) ? text : text.normalize('NFKD').replace(/\p{M}/gu, '')).toLowerCase()

/** The text as a search compares it: "sao" finds "São Paulo", and "lodz" finds "Łódź". */
export function foldAccents(text: string): string {
  const folded = withoutAccents(text)
  return PLAIN.test(folded) ? folded : folded.replace(OWN_LETTER, (letter) => OWN_LETTERS[letter] ?? letter)
}
