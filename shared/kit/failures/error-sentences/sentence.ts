import { stringOrEmpty } from '../../values/unknown-value'
import { providerErrorSentence } from '../job-errors/provider'
import { isTimedOutError } from './kinds'
import { errorMessageText, OBJECT_TAG } from './message'
import { hasEmbeddedCodePrefix, hasRawWording, withoutRawPrefixes, withRequestsInWords } from './raw-text'
import { CARD_ERROR_WORDS, isOfflineText, resolveErrorCause } from './rules'

export const TIMED_OUT_SENTENCE = 'That took too long. Nothing was lost; try again.'
export const FALLBACK_ERROR_SENTENCE = 'Something went wrong. Try again.'

const PROVIDER_CARD_WORDS = { plan: 'PAID_PLAN', limit: 'USAGE_LIMIT', generic: 'FALLBACK' } as const

const GENERIC_RESULT = /^(?:unknown error|error|failed|null|undefined|an? (?:unknown )?error(?: occurred)?)\s*\.?$/i

interface ErrorSentenceOptions {
  /** The short words that fit a notice card, in place of whole sentences. */
  readonly card?: boolean
  /** What to say when nothing better is known; the empty text counts. */
  readonly fallback?: string | null
  /** The failure's code, where the caller knows it. */
  readonly code?: unknown
}

/**
 * Without what people have typed, which our sentences quote: a web address in it, or the name of an error, doesn't make them code.
 */
function withoutQuotes(text: string): string {
  const [from, to] = [text.indexOf('“'), text.lastIndexOf('”')]
  return from !== -1 && from < to ? text.slice(0, from + 1) + text.slice(to) : text
}

/**
 * The one sentence that a person is shown for a failure. A message that reads as a sentence stays as it is; one
 * that still reads as code is replaced. `message` is what the caller would have shown, and wins over the error's own.
 */
export function peopleErrorSentence(
  error: unknown,
  message?: string | null,
  options: ErrorSentenceOptions = {},
): string {
  const card = options.card === true
  if (isTimedOutError(error, message, options.code)) return card ? CARD_ERROR_WORDS.TIMEOUT : TIMED_OUT_SENTENCE
  const fallback = options.fallback ?? (card ? CARD_ERROR_WORDS.FALLBACK : FALLBACK_ERROR_SENTENCE)

  const given = stringOrEmpty(message).trim()
  const text = given && !OBJECT_TAG.test(given) ? given : errorMessageText(error).trim()

  const provider = providerErrorSentence(withoutQuotes(text))
  if (provider && card) return CARD_ERROR_WORDS[PROVIDER_CARD_WORDS[provider.kind]]
  if (provider) return provider.kind === 'generic' ? fallback : provider.sentence

  const worded = withRequestsInWords(text)
  const bare = withoutRawPrefixes(worded)
  if (!bare) return fallback
  const own = withoutQuotes(bare)
  const isRaw = bare !== worded || hasRawWording(own) || isOfflineText(own)
  if (!isRaw) return bare

  const rule = resolveErrorCause(bare)
  if (rule?.cause === undefined) return fallback
  return card ? CARD_ERROR_WORDS[rule.code] : rule.cause
}

/** The error's sentence when it tells a person something; null when it would only say that there was an error. */
export function errorSentenceOf(error: unknown): string | null {
  const sentence = peopleErrorSentence(error, undefined, { fallback: '' })
  return /\p{L}/u.test(sentence) && !GENERIC_RESULT.test(sentence) && !hasEmbeddedCodePrefix(sentence) ? sentence : null
}
