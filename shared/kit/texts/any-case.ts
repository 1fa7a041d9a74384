// Words that are the same in capitals and in small letters, also in Turkish.
import { QUOTES, withPlainQuotes } from './quotes'
import { escapeRegExp } from './text-patterns'

/** Turkish has two letters more: "IŞIK" is "ışık" there, and "işik" elsewhere. A text doesn't tell its language. */
const inSmallLetters = (word: string): readonly string[] =>
  /[Iİ]/.test(word) ? [word.toLowerCase(), word.toLocaleLowerCase('tr')] : [word.toLowerCase()]

/** Greek capitals have no accents: "ΑΘΗΝΑ" is "Αθήνα". */
const inGreekCapitals = (word: string): readonly string[] =>
  /\p{Script=Greek}/u.test(word) ? [word.toLocaleUpperCase('el')] : []

// Some systems write the accents of names apart from their letters.
const composed = (word: string) => word.normalize('NFC')

/** Mails and word processors have blanks of other kinds, which nobody sees. */
const withPlainBlanks = (word: string) => composed(word).replace(/\s+/g, ' ')

/** The texts under which a word is kept. */
function keptAs(written: string): readonly string[] {
  const word = withPlainBlanks(written)
  return [...inSmallLetters(word), ...inGreekCapitals(word), ...inSmallLetters(withPlainQuotes(word))]
}

/** The texts under which it may have been kept. Only where one of two words is in capitals do accents not count. */
function soughtAs(written: string): readonly string[] {
  const word = withPlainBlanks(written)
  const capitals = inGreekCapitals(word)
  return [
    ...inSmallLetters(word),
    ...capitals.map((one) => (one === word ? one : one.toLowerCase())),
    ...inSmallLetters(withPlainQuotes(word)),
  ]
}

/** The entries by their words in small letters, for `ofWord`. Of equal words the last one counts. */
export function byWord<Value>(entries: readonly (readonly [string, Value])[]): ReadonlyMap<string, Value> {
  const found = new Map(entries.map(([word, value]) => [withPlainBlanks(word).toLowerCase(), value]))
  for (const [word, value] of entries) {
    for (const text of keptAs(word)) if (!found.has(text)) found.set(text, value)
  }
  return found
}

/** What belongs to the word, in whatever case it is written. */
export function ofWord<Value>(values: ReadonlyMap<string, Value>, word: string): Value | undefined {
  const text = soughtAs(word).find((one) => values.has(one))
  return text === undefined ? undefined : values.get(text)
}

/** Each word once, as it is first written. */
export function* distinctWords(words: Iterable<string>): Generator<string> {
  const known = new Set<string>()
  for (const word of words) {
    if (soughtAs(word).some((one) => known.has(one))) continue
    for (const one of keptAs(word)) known.add(one)
    yield word
  }
}

/** In small letters, with one "i" for all four, so that "iz" and "ıl" begin "İzmir" and "ILICA". */
export const withOneI = (text: string): string => composed(text).replace(/[ıIİ]/g, 'i').toLowerCase()

function letterPattern(letter: string): string {
  if ('iıIİ'.includes(letter)) return '[iıIİ]\u0307?'
  const quotes = QUOTES.find((alike) => alike.includes(letter))
  if (quotes) return `[${quotes}]`
  const apart = letter.normalize('NFD')
  return apart === letter ? letter : `(?:${letter}|${apart})`
}

/** Finds the words as they are written, in a search that is blind to case: it doesn't know that "İ" is a capital "i", too. */
export const patternInAnyCase = (words: string): string =>
  escapeRegExp(composed(words)).replace(/[iI'"]|[^\0-~]/gu, letterPattern)
