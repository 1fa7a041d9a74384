/*
 * Turns a records error, however incomplete, into a title, a sentence and a remedy for people,
 * plus one line that keeps the held-back details for engineers. The message and the hint are
 * filtered separately, and what is left of them takes precedence over the fixed words for the
 * error's code. The helpers at the end build errors for refusals that the page makes itself; their
 * `ours` mark lets more than the first sentence of the message through.
 */
import { isTimedOutError, TIMED_OUT_SENTENCE } from '@quendal/kit/error-sentences'
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, textFieldOf, textOf } from '@quendal/kit/unknown-value'
import type { RecordCode, RecordsError } from '@quendal/records'
import { isEngineerText } from './patterns'
import { firstStoreSentence, keepPersonWords } from './person-words'
import { REFUSAL_WORDS, UNKNOWN_REFUSAL } from './words'

/** A records error as people read it. */
export interface RecordsRefusal {
  readonly title: string
  /** Never empty. */
  readonly sentence: string
  /** What to do next; may be empty. */
  readonly remedy: string
  /** The sentence is the store's or the page's own, and not just the title. */
  readonly storeSaid: boolean
  /** What was held back, in one line. */
  readonly forEngineers: string
}

const TIMED_OUT_STATE = '57014'
const TIMED_OUT_WORDS = /canceling statement due to statement timeout/i
const STACK_LINE = /^[ \t]+at \S/m
const LONGEST_HINT = 600

/**
 * An unfit hint is withheld whole, not clause by clause, and goes to engineers instead. A blank
 * hint is not unfit; it simply gives no advice.
 */
function isUnfitHint(hint: string): boolean {
  if (!hint.trim()) return false
  return hint.includes('```') || STACK_LINE.test(hint) || hint.length > LONGEST_HINT || isEngineerText(hint)
}

/**
 * Missing and null members both read as an empty text, so the code below can test each one by
 * truthiness.
 */
const textIn = (error: unknown, name: string) => {
  const value = fieldOf(error, name)
  return value == null ? '' : textOf(value)
}

/** Puts a records error into words. Any of its members may be missing or of another type. */
export function refusalOf(error: Partial<RecordsError> | null | undefined): RecordsRefusal {
  const code = textIn(error, 'code') || 'internal'
  const [message, hint, state, diagnostic] = ['message', 'hint', 'sqlstate', 'diagnostic'].map((name) =>
    textIn(error, name),
  ) as [string, string, string, string]
  // Any one sign is enough: an error with code `internal` and state 57014 still gets the title,
  // sentence and remedy of a timeout.
  const isTimeout = code === 'timed_out' || state === TIMED_OUT_STATE || TIMED_OUT_WORDS.test(message)
  const advice = keepPersonWords(hint)
  // Only the page's own message is kept past its first sentence. From the store, "Nothing was
  // saved. Look at it." would give just "Nothing was saved."
  const words = fieldOf(error, 'ours') === true ? keepPersonWords(message) : firstStoreSentence(message)
  const isForEngineers = isEngineerText(message)
  const isUnfit = isUnfitHint(hint)

  // `ownValue` keeps a code such as "constructor" from finding something inherited by the object;
  // it gets the unknown words.
  const ofCode = isTimeout ? REFUSAL_WORDS.timed_out : (ownValue(REFUSAL_WORDS, code) ?? UNKNOWN_REFUSAL)
  const example = textFieldOf(fieldOf(error, 'detail'), 'example').trim()
  // One word is no advice: "Rename." splits into one piece, so the remedy of the code is used. An
  // empty hint also splits into one piece.
  const hasAdvice = !isUnfit && advice.kept.trim().split(/\s+/).length > 1
  // Order matters: a timeout replaces whatever the message says, and an engineers' message counts
  // as nothing said, so the title becomes the sentence.
  const said = isTimeout ? TIMED_OUT_SENTENCE : isForEngineers ? '' : words.kept.trim()
  const dropped = [...words.dropped, ...advice.dropped]
  return {
    title: ofCode.title,
    sentence: said || `${ofCode.title}.`,
    remedy: example ? `Enter it like ${example}.` : hasAdvice ? advice.kept : ofCode.remedy,
    storeSaid: said !== '',
    forEngineers: [
      state && `SQLSTATE ${state}.`,
      diagnostic,
      (isForEngineers || isTimeout) && message && `Message: ${message}`,
      hint && (isUnfit || advice.kept !== hint) && `Hint: ${hint}`,
      dropped.length > 0 && `Dropped from the person's view: ${dropped.join(' | ')}`,
    ]
      .filter(Boolean)
      .join(' '),
  }
}

export const refusalSentence = (error: Partial<RecordsError>): string => refusalOf(error).sentence

/** The refusal and its remedy in one line. */
export function refusalLineText(error: Partial<RecordsError>): string {
  // The stop is added only where the sentence lacks an end mark, and the trim removes the blank
  // that an empty remedy leaves.
  const { sentence, remedy } = refusalOf(error)
  return `${sentence}${/[.!?…:]$/.test(sentence) ? '' : '.'} ${remedy}`.trim()
}

export const refusalSentenceOrTimedOut = (error: Partial<RecordsError>): string =>
  isTimedOutError(error) ? TIMED_OUT_SENTENCE : refusalSentence(error)

/** A refusal that the page makes itself. Its words are for people. */
export function ownRefusal(code: RecordCode, message: string, hint?: string, diagnostic?: string): RecordsError {
  return { code, message, ours: true, ...(hint && { hint }), ...(diagnostic && { diagnostic }) }
}

export function ownRefusalFromThrown(
  thrown: unknown,
  message: string,
  hint?: string,
  code: RecordCode = 'internal',
): RecordsError {
  // A thrown null or undefined becomes an empty text, and then no diagnostic is added.
  const words = thrown instanceof Error ? thrown.message : textFieldOf(thrown, 'message') || textOf(thrown ?? '')
  return ownRefusal(code, message, hint, words && `Thrown: ${words}`)
}
