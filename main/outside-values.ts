// Readers for JSON that comes from outside: an answer, a cookie, a stored file.
import { isRecord } from '@quendal/kit/unknown-value'

export type Fields = Readonly<Record<string, unknown>>

/** The fields of an object; none for any other value. */
export function fieldsOf(value: unknown): Fields {
  return isRecord(value) ? value : {}
}

/** The elements of a list; none for any other value. */
export function elementsOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : []
}

/** A text that is not empty; null for any other value. */
export function filledText(value: unknown): string | null {
  return typeof value === 'string' && value !== '' ? value : null
}
