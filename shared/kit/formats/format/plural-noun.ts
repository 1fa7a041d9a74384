import { formatCount } from './count'

const UNCHANGED =
  /^(evidence|information|data|metadata|history|feedback|content|media|equipment|software|analytics|research)$/
const JOINED = /^(.*?)( (?:between|of|for|from|to|in|on|with|by|per|about) .*)$/

function pluralOfWord(word: string): string {
  if (UNCHANGED.test(word)) return word
  if (word.endsWith('is')) return `${word.slice(0, -2)}es`
  if (/[^siu]s$/.test(word)) return word
  if (/[^aeiou]y$/.test(word)) return `${word.slice(0, -1)}ies`
  return /(s|x|z|ch|sh)$/.test(word) ? `${word}es` : `${word}s`
}

/** The plural of an English noun, or of the noun that a phrase begins with: "size of file" gives "sizes of file". */
export function pluralNoun(phrase: string): string {
  const [, first = phrase, rest = ''] = JOINED.exec(phrase) ?? []
  return first.replace(/\S+$/, pluralOfWord) + rest
}

/** "1 row", "1,200 rows". */
export const countedNoun = (count: number, noun: string): string =>
  `${formatCount(count)} ${count === 1 ? noun : pluralNoun(noun)}`
