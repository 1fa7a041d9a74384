import { capitalize } from '../../texts/capitalize'
import { escapeRegExp } from '../../texts/text-patterns'
import { TITLE_WORDS } from './title-words'

export interface TextCaseOptions {
  readonly textCase?: 'title' | 'sentence' | 'lower' | 'upper' | 'none'
  /** Words and their written forms, applied in this order after the casing. */
  readonly wordReplacements?: Readonly<Record<string, string>>
  readonly trim?: boolean
}

export const TEXT_CASE_DEFAULTS: Required<TextCaseOptions> = {
  textCase: 'title',
  wordReplacements: TITLE_WORDS,
  trim: true,
}

/** Letters of every script: `\b` would find the word "a" in "añadir". */
const WORD_CHARACTER = '[\\p{L}\\p{N}_]'

/** A key or a text as words in the case asked for: "apiKey" reads "API Key". */
export function formatText(text: string | null | undefined, options: TextCaseOptions = {}): string {
  if (!text) return ''
  const {
    textCase = TEXT_CASE_DEFAULTS.textCase,
    wordReplacements = TEXT_CASE_DEFAULTS.wordReplacements,
    trim = TEXT_CASE_DEFAULTS.trim,
  } = options
  const spaced = text.replace(/([a-z])([A-Z])/g, '$1 $2').replace(/[\s_-]+/g, ' ')
  return Object.entries(wordReplacements).reduce(withWrittenForm, inCase(trim ? spaced.trim() : spaced, textCase))
}

function inCase(text: string, textCase: TextCaseOptions['textCase']): string {
  switch (textCase) {
    case 'title':
      return text.replace(/[\p{L}\p{N}]\S*/gu, (word) => capitalize(word.toLowerCase()))
    case 'sentence':
      return capitalize(text.toLowerCase())
    case 'lower':
      return text.toLowerCase()
    case 'upper':
      return text.toUpperCase()
    default:
      return text
  }
}

function withWrittenForm(text: string, [word, written]: [string, string]): string {
  // Spares making a pattern for nearly every row.
  if (!word || !text.toLowerCase().includes(word.toLowerCase())) return text
  // "vs." brings its own dot, which takes the place of one that is there.
  const ownDot = written.endsWith('.') ? '\\.?' : ''
  const occurrences = new RegExp(`(?<!${WORD_CHARACTER})${escapeRegExp(word)}(?!${WORD_CHARACTER})${ownDot}`, 'giu')
  return text.replace(occurrences, () => written)
}
