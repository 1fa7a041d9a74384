/*
 * Recognises lists and records, whether they are stored as such or as JSON text, and leaves all
 * other values alone.
 */
import { parseJson } from '@quendal/kit/parse-json'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { sourceArchivedMarker } from '@quendal/records'

export interface JsonValue {
  readonly data: readonly unknown[] | Readonly<Record<string, unknown>>
  /** The text that it was read from. */
  readonly raw?: unknown
}

const JSON_VALUE_MAX_CHARS = 500_000
const FENCE_START = /^```(?:json)?[ \t]*\r?\n/
const BRACKETS = ['{}', '[]']

const isJsonData = (value: unknown): value is JsonValue['data'] => Array.isArray(value) || isPlainRecord(value)

function fenceBody(text: string): string {
  const [start] = FENCE_START.exec(text) ?? []
  // The fence is removed only when it encloses the whole text; otherwise the text comes back
  // unchanged.
  return start && text.length >= start.length + 3 && text.endsWith('```') ? text.slice(start.length, -3).trim() : text
}

/** The list or record that the value is, or holds as text; nothing for any other value. */
export function jsonValueOf(value: unknown): JsonValue | undefined {
  if (sourceArchivedMarker(value)) return undefined
  if (isJsonData(value)) return { data: value }
  if (typeof value !== 'string' || value.length > JSON_VALUE_MAX_CHARS) return undefined
  const text = fenceBody(value.trim())
  // Comparing the outer characters spares ordinary text the parsing: {"a":1} gives the pair {} and
  // goes on, while 42 stops here.
  if (text.length < 2 || !BRACKETS.includes(`${text[0]}${text.at(-1)}`)) return undefined
  const data = parseJson(text)
  // The raw text still has its fence and outer spaces.
  return isJsonData(data) ? { data, raw: value } : undefined
}
