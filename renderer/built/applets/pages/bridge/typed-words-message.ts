import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import type { TypedWord } from '../in-page/typed-words'

const MOST_FIELDS = 200
/** Of all texts together. The storage is the whole window's. */
const MOST_CHARACTERS = 200_000

/** What a framed page says was typed there; nothing when it is ill formed, or more than anybody types. */
export function readTypedWords(value: unknown): readonly TypedWord[] | undefined {
  if (!Array.isArray(value) || value.length > MOST_FIELDS) return undefined
  const words: TypedWord[] = []
  let characters = 0
  for (const one of value) {
    if (!isRecord(one)) return undefined
    const { field, nth, of, before, text, isLost } = one
    if (typeof field !== 'string' || typeof before !== 'string' || typeof text !== 'string') return undefined
    if (!isFiniteNumber(nth) || !isFiniteNumber(of)) return undefined
    characters += field.length + before.length + text.length
    words.push({ field, nth, of, before, text, ...(isLost === true && { isLost }) })
  }
  return characters <= MOST_CHARACTERS ? words : undefined
}
