// Readers for JSON that comes from outside: from a server, a cookie, a stored file.
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'

export type Fields = Readonly<Record<string, unknown>>

/** The fields of an object; none for any other value. */
export function fieldsOf(value: unknown): Fields {
  return isRecord(value) ? value : {}
}

/** The fields of a text that is a JSON object; none for any other text. */
export function fieldsIn(text: string): Fields {
  return fieldsOf(parseJson(text))
}

/** The elements of a list; none for any other value. */
export function elementsOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : []
}

/** A text that is not empty; null for any other value. */
export function filledText(value: unknown): string | null {
  return typeof value === 'string' && value !== '' ? value : null
}
