// Readers for JSON that comes from outside: from a server, a cookie, a stored file.
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { wholeStart } from '@quendal/kit/whole-characters'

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

const MOST_LETTERS = 200

/** Control characters, spaces, and the letters that are drawn as one. */
const GAP = /[\p{Cc}\p{Z}\u115F\u1160\u2800\u3164\uFFA0]+/gu

/**
 * A name that somebody else gave, as people may see it; empty for any other value. It goes into window titles, menus,
 * notifications and files of the system, which take one line: a title of millions of letters ends the window process.
 * The control characters of writing direction go, since they would turn round what stands beside the name. So does a wide gap:
 * what follows it is cut off, and the rest could be another one's name.
 */
export function shownText(value: unknown): string {
  if (typeof value !== 'string') return ''
  const line = value.replace(/[\u202A-\u202E\u2066-\u2069]/g, '').replace(GAP, ' ')
  return wholeStart(line, MOST_LETTERS).toWellFormed()
}
