import { jsonOf } from '@quendal/kit/unknown-value'

/** Any value as the text that a field shows for it. */
export function shownText(value: unknown): string {
  if (typeof value === 'string') return value
  if (value == null) return ''
  return typeof value === 'object' ? readableJson(value) : String(value)
}

function readableJson(value: object): string {
  const json = jsonOf(value)
  // Written once more with its indent: a value that can't be written as JSON must not throw here.
  return json === undefined ? '' : JSON.stringify(JSON.parse(json), null, 2)
}

export const hasContent = (text: string): boolean => text.trim() !== ''
