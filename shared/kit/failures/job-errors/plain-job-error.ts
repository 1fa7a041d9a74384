/*
 * Rewrites a failure text by the first step that applies: a provider's verdict, the input itself
 * when nothing marks it as code, the readable part before the first " · ", or else a stock
 * sentence. What isn't a string is treated as empty.
 */
import { anyOf, wordList } from '../../texts/text-patterns'
import { stringOrEmpty } from '../../values/unknown-value'
import { providerErrorSentence } from './provider'
import { withoutColourCodes } from './scan-text'
import { sentenceFor } from './sentences'
import { CODE_OR_HINT_SEGMENT, endsAsSentence, isTechnicalText } from './technical-text'

interface PlainJobError {
  readonly text: string
  /** Whether the text differs from the one given. */
  readonly changed: boolean
}

const LONGEST_SENTENCES = 200
const ELLIPSIS = '...'

const SCHEMA_WORDS = wordList(`
  web crm seo platform iam content agent social mandate workflow projects hr custom users communication files
  billing marketing chat education scheduling interview plan provider skill workbench`)
const SCHEMA_NAMES = new RegExp(String.raw`\b${anyOf(SCHEMA_WORDS)}_([a-z]\w*)`, 'g')

/**
 * Needs text after the colon, so a code standing alone is not cut down to nothing.
 */
const CODE_PREFIX = /^(?:[a-z][a-z\d]*(?:_[a-z\d]+)+|PGRST\d{3}|[A-Z\d]{5}): *(?=\S)/

/** The failure of a job, a database call or an AI provider as a sentence for people. One that is so already stays. */
export function toPlainJobError(raw: unknown): PlainJobError {
  const input = stringOrEmpty(raw)
  const text = plainText(input)
  return { text, changed: text !== input }
}

function plainText(input: string): string {
  const text = withoutColourCodes(input).replace(/\s+/g, ' ').trim()
  const provider = providerErrorSentence(text)
  if (provider) return provider.sentence

  const [firstSegment = ''] = text.split(' · ', 1)
  const hasCodeMarks = CODE_OR_HINT_SEGMENT.test(text) || CODE_PREFIX.test(firstSegment)
  // Returns the input rather than the cleaned text, so that tidied spaces or colours alone don't
  // count as a change.
  if (!hasCodeMarks && !isTechnicalText(text)) return withoutSchemaNames(input)

  const head = withoutSchemaNames(firstSegment.replace(CODE_PREFIX, '')).trim()
  const isHeadReadable = /^\p{Lu}/u.test(head) && endsAsSentence(head) && !isTechnicalText(head)
  // The whole text goes to sentenceFor, since the telling code may stand in a later segment, as in
  // "no good · Hint: rename it · Code: 23505".
  return isHeadReadable ? firstTwoSentences(head) : sentenceFor(text)
}

function withoutSchemaNames(text: string): string {
  return text.replace(SCHEMA_NAMES, (_, name: string) => name.replaceAll('_', ' '))
}

function firstTwoSentences(text: string): string {
  const sentences = text.split(/(?<=[.!?])\s+/, 2).join(' ')
  if (sentences.length <= LONGEST_SENTENCES) return sentences
  return sentences.slice(0, LONGEST_SENTENCES - ELLIPSIS.length).trimEnd() + ELLIPSIS
}
