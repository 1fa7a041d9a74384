// Takes out of a refusal's words what only engineers understand, and keeps the rest as sentences.
import { capitalize } from '@quendal/kit/capitalize'
import { hasIdentifiers } from './patterns'

interface PersonWords {
  /** What a person may read; empty when nothing of it is fit. */
  readonly kept: string
  readonly dropped: readonly string[]
}

const FILE_ENDING = String.raw`\.(?:csv|tsv|xlsx?|txt|json|pdf|zip)\b`
/** With blanks only behind a word that leads to a name. The length is bounded so that no text is read over and over. */
const FILE_NAMES = new RegExp(
  String.raw`(?<=\b(?:of|from|into) )[^.!?;:\r\n]{1,200}?${FILE_ENDING}|[^\s"“”<>|]{1,200}?${FILE_ENDING}`,
  'gi',
)
/** A file's name stands between these while the sentences are taken apart. */
const [HELD_START, HELD_END] = ['\uE000', '\uE001']
const HELD = new RegExp(`${HELD_START}(\\d+)${HELD_END}`, 'g')

const SENTENCE_END = /(?<=[.!?])\s+/
const SENTENCE_END_OF_STORE = /(?<=[.!?])(?<!\b(?:Dr|Mr|Mrs|Ms|St|vs|No|e\.g|i\.e|etc|[A-Z])\.)\s+/
const DASH = / — | -- /
const CLAUSE_END = /, so | — | -- |(?<!\s)\s*\|\s*/

const LABEL = String.raw`(?:Test \d+ ?\([^)]{1,40}\)|[A-Z][A-Z\d]*(?:-[A-Z\d]+)+|[A-Z]{1,5}\d+[a-z]?)`
const LABELS_IN_FRONT = new RegExp(String.raw`^(${LABEL}(?:\s*/\s*${LABEL})*):\s+`)
const REFERENCE = /(?<!\s)\s*\((?:see )?[A-Z]{2,5}-[A-Z\d-]{1,8}\)/g

const isEnded = (text: string) => /[.!?]$/.test(text)

function keepClauses(sentence: string, dropped: string[]): string {
  const before = dropped.length
  const plain = sentence.replace(REFERENCE, (reference) => {
    dropped.push(reference.trim())
    return ''
  })
  const clauses = plain
    .split(CLAUSE_END)
    .map((clause) => clause.trim())
    .filter(Boolean)
  const kept = clauses.filter((clause) => {
    if (!hasIdentifiers(clause)) return true
    dropped.push(clause)
    return false
  })
  if (kept.length === 0) return ''
  if (dropped.length === before) return sentence.trim()
  const text = kept.join('. ').replace(/\.{2,}/g, '.')
  return isEnded(text) ? text : `${text}.`
}

export function keepPersonWords(text: string): PersonWords {
  const files: string[] = []
  const held = text.replace(FILE_NAMES, (name) => `${HELD_START}${files.push(name) - 1}${HELD_END}`)
  const release = (piece: string) => piece.replace(HELD, (_, index) => files[Number(index)] ?? '')

  const dropped: string[] = []
  const kept = held.split(SENTENCE_END).map((sentence) => {
    const rest = sentence.replace(LABELS_IN_FRONT, (_, labels: string) => {
      dropped.push(labels)
      return ''
    })
    return keepClauses(rest === sentence ? sentence : capitalize(rest), dropped)
  })
  return { kept: release(kept.filter(Boolean).join(' ')), dropped: dropped.map(release) }
}

/** The store says first what happened, and then what it is made of. */
export function firstStoreSentence(message: string): PersonWords {
  const [said = '', ...asides] = message.split(DASH)
  const [first = '', ...others] = said.split(SENTENCE_END_OF_STORE)
  const { kept, dropped } = keepPersonWords(first)
  return { kept, dropped: [...dropped, ...others, ...asides].filter((piece) => piece.trim()) }
}
