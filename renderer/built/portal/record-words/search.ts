import { foldAccents } from '@quendal/kit/fold-accents'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import type { RecordDocument } from './shown-field'

export const SEARCH_LIMIT = 200
const NAMING_KEYS = ['label', 'name', 'title', 'display']

/** The words to look for, in lower case and without accents. An address may hold the search text more than once; the first one counts. */
export function searchWords(search: unknown): string[] {
  const text = Array.isArray(search) ? search[0] : search
  return typeof text === 'string' ? foldAccents(text.slice(0, SEARCH_LIMIT)).split(/\s+/).filter(Boolean) : []
}

/** The words of a value that a search can find. */
export function searchText(value: unknown): string {
  if (Array.isArray(value)) return value.map(searchText).filter(Boolean).join(' ')
  if (isRecord(value)) return searchText(NAMING_KEYS.map((key) => ownValue(value, key)).find((name) => name != null))
  return ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : ''
}

/** Whether each word stands in one of the values, or in one of the texts that are `shown` for them. */
export function matchesSearch(
  document: RecordDocument,
  keys: readonly string[],
  words: readonly string[],
  shown: readonly string[] = [],
): boolean {
  if (words.length === 0) return true
  // No word holds a NUL character, so none is found across two values.
  const texts = foldAccents([...keys.map((key) => searchText(ownValue(document, key))), ...shown].join(' \0 '))
  return words.every((word) => texts.includes(word))
}
