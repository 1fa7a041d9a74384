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

/** As the browser takes a pasted text. A value's own line breaks it would drop, and with them the gaps between words. */
export function inOneLine(text: string): string {
  if (!/[\r\n]/.test(text)) return text
  const lines = text.split(/[\r\n]+/).map((line) => line.trim())
  return lines.filter(Boolean).join(' ')
}
