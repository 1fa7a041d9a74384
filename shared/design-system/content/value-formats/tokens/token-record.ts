import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'

/** A design token's record, which a text field holds as JSON. */
export function readTokenRecord(value: unknown): Record<string, unknown> | null {
  const record = typeof value === 'string' ? parseJson(value.trim()) : value
  return isRecord(record) ? record : null
}
