/*
 * Corrects number and noun in a notice text: a plural noun after a lone 1, and words that end in
 * "(s)". mendPlurals makes two passes over the text with rewrite, the second on what the first
 * returned. The first knows only the listed nouns and asks counts whether the 1 is really a count;
 * the second takes whatever word stands before "(s)".
 */
import { anyOf, wordList } from '../../texts/text-patterns'
import { type Construct, rewrite } from './construct'

/**
 * Each noun must suit singularOf, which BROKEN_PLURAL matches are passed to: "boxes" would come
 * out as "boxe".
 */
const PLURAL_NOUNS = wordList(`
  seconds minutes hours days weeks months years items files records rows tasks messages notices requests documents
  pages results changes errors steps topics findings suggestions comments members users agents workflows attempts
  times points places kinds things sources links images videos emails approvals signatures responses bookings
  invitations reminders alerts assists issues failures keywords articles posts notes tables columns fields questions
  answers sessions conversations chats tools models organizations teams projects contacts candidates employees shifts
  forms submissions reports jobs schedules events meetings replies entries people`)

/** With one of these between, the 1 does not count the noun: "1 of 3 files". */
const PARTING_WORDS = new Set([
  ...wordList('of in to for from the a an and or per out at on with by than is was are were x'),
  ...PLURAL_NOUNS,
])

/** After one of these a 1 is a number, not a count: "step 1 results". */
const LABEL_WORDS = wordList(`
  step phase round day tier level chapter page group table section part stage version release plan top rank week
  month year quarter item option question figure task line row column type class grade number no priority unit lesson
  module session episode season volume issue floor room zone lane track team player test run batch list set slot
  shift ticket order invoice rule law`)
/**
 * The label must be a whole word right before the 1, so the "row" in "arrow 1 files" is none.
 */
const ENDS_IN_LABEL = new RegExp(String.raw`(?:^|[^a-z])${anyOf(LABEL_WORDS)}[ \t]$`, 'i')
/**
 * The longest label has eight letters; with one character before it and the blank after it, ten
 * would do.
 */
const LABEL_REACH = 24

/** "1 new messages". A 1 that ends a word counts nothing: "Q1 results". */
export const BROKEN_PLURAL: Construct = {
  pattern: new RegExp(String.raw`(?<![\w.,:/$-])1 ((?:[a-z-]+ ){0,2})(${anyOf(PLURAL_NOUNS)})\b`, 'gi'),
  counts: (match) => {
    const [, between = ''] = match
    const before = match.input.slice(Math.max(0, match.index - LABEL_REACH), match.index)
    // "page 1 files" fails on the label before it, "1 of files" on the word between.
    return !ENDS_IN_LABEL.test(before) && !wordList(between.toLowerCase()).some((word) => PARTING_WORDS.has(word))
  },
}

/** "3 new file(s)". A number is read from its first digit, so "2.1 second(s)" are not one. */
export const OPTIONAL_PLURAL: Construct = {
  pattern: /(?:(?=\d)(?<!\d[,.]*)(\d[\d,]*) ((?:[A-Za-z-]+ ){0,3}))?(?<![A-Za-z])([A-Za-z]+)\(s\)/g,
}

export function mendPlurals(text: string): string {
  const counted = rewrite(text, BROKEN_PLURAL, ([, between, noun = '']) => `1 ${between}${singularOf(noun)}`)
  return rewrite(counted, OPTIONAL_PLURAL, ([, number, between, word = '']) => {
    // "files(s)" loses its own s first, or it would become "filess".
    const singular = word.replace(/s$/, '')
    if (number === undefined) return `${singular}s`
    // Only a bare 1 is singular: "1,001 row(s)" gives "1,001 rows".
    return `${number} ${between}${singular}${number === '1' ? '' : 's'}`
  })
}

/**
 * Keeps the case of the first letter, so "People" gives "Person"; "replies" gives "reply", and
 * other nouns lose their last letter.
 */
function singularOf(noun: string): string {
  if (noun.toLowerCase() === 'people') return `${noun.charAt(0)}erson`
  return /ies$/i.test(noun) ? `${noun.slice(0, -3)}y` : noun.slice(0, -1)
}
