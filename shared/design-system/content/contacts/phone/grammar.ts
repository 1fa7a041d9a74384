// How people write a phone number: its characters, and where its extension begins.
import { foldDigits } from '@quendal/kit/fold-digits'

export const BLANK = '[ \\t\\u00a0\\u2000-\\u200a\\u200e\\u200f\\u202f\\u205f\\u3000]'
const BLANKS = BLANK.slice(1, -1)
const SEPARATORS_BUT_SLASH = `${BLANKS}()[\\].\\-\\u2010-\\u2015`

const LOOKALIKE_DIGIT = /[\u00b2\u00b3\u00b9\u2070-\u2079\u2080-\u2089\u2460-\u249b\u24ea-\u24ff\u2776-\u2793]/
const STRONG_LOOKALIKE_PLUS = /[\u02d6\u16ed\u207a\u208a\u2795\ufb29\ufe62]/
/** Only just before a number can these be meant as a plus. */
const WEAK_LOOKALIKE_PLUS =
  /[\u00b1\u02d6\u1429\u1540\u16ed\u2020\u2021\u205c\u207a\u208a\u2213\u2214\u2295\u229e\u2316\u253c-\u254b\u256a-\u256c\u2626\u2628\u2629\u2670\u2671\u26d1\u26e8\u2719-\u2720\u2725\u2795\u27f4\u293d\u2945\u2946\u29fa\u29fb\u29fe\u2a01\u2a04\u2a22-\u2a28\u2a2d\u2a2e\u2a39\u2a71\u2a72\u2abf\u2ac0\u2b32\u2bde\u2d5c\u2e36-\u2e38\u2e4b\u2e50\u2e51\u2f17\u3038\u5341\ufb29\ufe62\u{1029b}\u{10b9b}\u{10d8e}\u{11055}\u{16869}\u{1bc9c}\u{1d144}\u{1e6e9}\u{1f540}-\u{1f542}\u{1f546}-\u{1f548}\u{1f7a1}-\u{1f7a7}\u{1f900}-\u{1f902}\u{1fbaf}\u{1fbbb}]$/u

export const hasLookalikeDigit = (text: string): boolean => LOOKALIKE_DIGIT.test(text)
export const hasLookalikePlus = (text: string): boolean => STRONG_LOOKALIKE_PLUS.test(text)

const BEFORE_THE_NUMBER = new RegExp(`(?:${BLANK}|[([])+$`)

/** Whether a sign that looks like a plus stands before the number. */
export const endsInLookalikePlus = (before: string): boolean =>
  WEAK_LOOKALIKE_PLUS.test(before.replace(BEFORE_THE_NUMBER, ''))

/** The longest text that can be one number. */
export const MOST_CHARACTERS = 100

export const isTooLong = (text: string): boolean =>
  text.length > MOST_CHARACTERS && (text.length > 2 * MOST_CHARACTERS || [...text].length > MOST_CHARACTERS)

const OPTIONAL_SIGN = `(?:${BLANK}*[:=])?`
const MARKERS = [
  `(?:[,;]${BLANK}*)?(?<![a-z])(?:ext(?:n|ension)?\\.?|poste|[xpw])${OPTIONAL_SIGN}`,
  `#${OPTIONAL_SIGN}`,
  `;${BLANK}*ext${BLANK}*=`,
  '[,;]',
].join('|')
const EXTENSION = new RegExp(
  `(?<!${BLANK})${BLANK}*(?:\\(${BLANK}*)?(?:${MARKERS})${BLANK}*(?<extension>\\d{1,8})\\D*$`,
  'i',
)

/** Parts "310 555 1234 ext. 56". */
export function splitPhoneExtension(text: string): { number: string; extension: string | null } {
  const folded = foldDigits(text).trim()
  const found = isTooLong(folded) ? null : EXTENSION.exec(folded)
  if (!found) return { number: folded, extension: null }
  return { number: folded.slice(0, found.index).trim(), extension: found.groups?.extension ?? null }
}

const SPAN = new RegExp(`^\\+?[\\d/${SEPARATORS_BUT_SLASH}]*$`)
/** As in "0301 234567/89", which are two numbers. */
const OTHER_ENDING = new RegExp(`/(?:[${SEPARATORS_BUT_SLASH}]*\\d){1,3}$`)

interface NumberSpan {
  /** From the first digit or plus to the last digit. */
  readonly span: string
  readonly before: string
  /** The span with what follows it. */
  readonly tail: string
}

/** The one number in the text; nothing when there is more than one, or something between its digits. */
export function numberSpan(text: string): NumberSpan | undefined {
  const start = text.search(/[\d+]/)
  const end = 1 + Math.max(...Array.from('0123456789', (digit) => text.lastIndexOf(digit)))
  if (end === 0) return { span: '', before: text, tail: '' }
  const span = text.slice(start, end)
  if (!SPAN.test(span) || OTHER_ENDING.test(span)) return undefined
  return { span, before: text.slice(0, start), tail: text.slice(start) }
}

const SPELLED = [/\d\)?[-.]?[A-Za-z]{2,}/, new RegExp(`(?<!\\d)\\d{3}\\)?${BLANK}+[A-Z]{3,}(?![A-Za-z])`)]

/** Whether letters stand for digits, as in "1-800-FLOWERS". */
export const spellsLetters = (tail: string): boolean => SPELLED.some((pattern) => pattern.test(tail))

export const digitsOf = (text: string): string => text.replaceAll(/\D/g, '')
