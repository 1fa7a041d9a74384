import { anyOf, wordList } from '../../texts/text-patterns'
import { type Construct, rewrite } from './construct'
import { ID_GAP } from './shelf'

const ID = anyOf([
  /[\da-fA-F]{8}(?:-[\da-fA-F]{4}){3}-[\da-fA-F]{12}/,
  /\b(?=[a-f]*\d)(?=\d*[a-f])[\da-f]{20,}\b/,
  // Crockford's base 32
  /\b(?=[A-Z]*\d)(?=\d*[A-Z])[\dA-HJKMNP-TV-Z]{26}\b/,
  // A prefixed key, such as cus_9s6XKzkNRiz8i3
  /\b[a-z]{2,12}(?:_[a-z]{2,12})?_(?=[A-Za-z]*\d)[A-Za-z\d]{10,}\b/,
])
const ONLY_AN_ID = new RegExp(`^${ID}$`)

const BLANKS = String.raw`[ \t]*`
/** Blanks at the start of a pattern: a run of them is tried from its first one only. */
const LEADING_BLANKS = String.raw`(?:(?<![ \t])[ \t]+)?`
// Spelled out in both cases, since the case of the id behind it matters.
const ID_LABEL = String.raw`\b(?:[Uu]{2})?[Ii][Dd][Ss]?\b${BLANKS}(?:[:=#]${BLANKS})?`

const ID_NOUNS = wordList(`
  finding run job task record session step commit build conversation workflow agent notice assist topic bucket
  enrollment schedule trace span node row`)

const everywhere = (source: string, flags = '') => new RegExp(source, `g${flags}`)

export const RECORD_ID: Construct = { pattern: everywhere(ID) }

const PARENTHESISED_ID = everywhere(
  String.raw`${LEADING_BLANKS}\(${BLANKS}(?:[A-Za-z][A-Za-z-]*[ \t]+){1,3}#?${ID}${BLANKS}\)`,
)
const LABELLED_ID = everywhere(String.raw`(?:[([]${BLANKS}|${LEADING_BLANKS})(?:${ID_LABEL}|#)?${ID}${BLANKS}[)\]]?`)

/** A noun and a hexadecimal word. In capitals or with few digits that is more likely a name. */
export const SHORT_ID: Construct = {
  pattern: everywhere(String.raw`\b(${anyOf(ID_NOUNS)})[ \t]+#?((?=[a-f]*\d)(?=\d*[a-f])[\da-f]{7,19})\b`, 'i'),
  counts: ([, , word = '']) => word === word.toLowerCase() && word.replace(/\D/g, '').length >= 3,
}

const GAP_CLOSINGS: readonly (readonly [gap: RegExp, replacement: string])[] = [
  [everywhere(`${ID_GAP}(?:${BLANKS}(?:,${BLANKS})?${ID_GAP})+`), ID_GAP],
  [everywhere(`${LEADING_BLANKS}(?:[:;,]${BLANKS})?${ID_GAP}${BLANKS}(?=[.!?]|$)`, 'm'), ''],
  [everywhere(`^${BLANKS}${ID_GAP}${BLANKS}`, 'm'), ''],
  [everywhere(`${LEADING_BLANKS}${ID_GAP}${BLANKS}(?=[,;:)])`), ''],
  [everywhere(`${LEADING_BLANKS}${ID_GAP}${BLANKS}`), ' '],
]

export function isId(word: string): boolean {
  return ONLY_AN_ID.test(word)
}

/** The text with a gap marker in place of each id, its label and its brackets. */
export function removeIds(text: string): string {
  const withoutLongIds = text.replace(PARENTHESISED_ID, ID_GAP).replace(LABELLED_ID, ID_GAP)
  return rewrite(withoutLongIds, SHORT_ID, ([, noun]) => noun + ID_GAP)
}

/** The text without gap markers, and without the blanks and punctuation that only served the ids. */
export function closeIdGaps(text: string): string {
  return GAP_CLOSINGS.reduce((rest, [gap, replacement]) => rest.replace(gap, replacement), text)
}
