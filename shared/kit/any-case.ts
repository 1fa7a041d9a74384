// Words that are the same in capitals and in small letters, also in Turkish.
import { escapeRegExp } from './format/text'
import { typingLocale } from './format-time/display-settings'

/**
 * Whether names that people gave can be shown in capitals: the engine makes those of English, and to whoever reads Turkish
 * "TARIH" is misspelled.
 */
export const hasEnglishCapitals = (): boolean => 'i'.toLocaleUpperCase(typingLocale('days')) === 'I'

/** Turkish has two letters more: "IŞIK" is "ışık" there, and "işik" elsewhere. A text doesn't tell its language. */
const inSmallLetters = (word: string): readonly string[] =>
  /[Iİ]/.test(word) ? [word.toLowerCase(), word.toLocaleLowerCase('tr')] : [word.toLowerCase()]

/** The entries by their words in small letters, for `ofWord`. Of equal words the last one counts. */
export function byWord<Value>(entries: readonly (readonly [string, Value])[]): ReadonlyMap<string, Value> {
  const found = new Map(entries.map(([word, value]) => [word.toLowerCase(), value]))
  for (const [word, value] of entries) {
    for (const small of inSmallLetters(word)) if (!found.has(small)) found.set(small, value)
  }
  return found
}

/** What belongs to the word, in whatever case it is written. */
export function ofWord<Value>(values: ReadonlyMap<string, Value>, word: string): Value | undefined {
  const small = inSmallLetters(word).find((one) => values.has(one))
  return small === undefined ? undefined : values.get(small)
}

/** Each word once, as it is first written. */
export function* distinctWords(words: Iterable<string>): Generator<string> {
  const known = new Set<string>()
  for (const word of words) {
    const small = inSmallLetters(word)
    if (small.some((one) => known.has(one))) continue
    for (const one of small) known.add(one)
    yield word
  }
}

/** Finds the words as they are written, in a search that is blind to case: it doesn't know that "İ" is a capital "i", too. */
export const patternInAnyCase = (words: string): string => escapeRegExp(words).replace(/[iıIİ]/g, '[iıIİ]')
