const SERIALIZE_INDENT = '  '

/**
 * A stored value as a text that compares well: one key a line, in an order that doesn't depend on who wrote it, and
 * long texts line by line. Nothing for `undefined`.
 */
export function valueText(value: unknown): string | undefined {
  if (value === undefined) return undefined
  if (isLongText(value)) return value
  return isFilled(value) ? linesOf(value, '', []).join('\n') : shortText(value)
}

function linesOf(holder: object, indent: string, around: readonly object[]): string[] {
  const inner = indent + SERIALIZE_INDENT
  const inside = [...around, holder]
  return entriesOf(holder).flatMap(([key, value]) => {
    if (isLongText(value)) return [`${indent}${key} |`, ...value.split('\n').map((line) => line && inner + line)]
    if (!isFilled(value)) return `${indent}${key} ${shortText(value)}`
    if (inside.includes(value)) return `${indent}${key} (circular)`
    return [indent + key, ...linesOf(value, inner, inside)]
  })
}

function entriesOf(holder: object): [key: string, value: unknown][] {
  if (Array.isArray(holder)) return holder.map((value) => ['-', value])
  return Object.entries(holder)
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .map(([key, value]) => [`${PLAIN_KEY.test(key) ? key : JSON.stringify(key)}:`, value])
}

const PLAIN_KEY = /^[\p{L}\p{N}_$][\p{L}\p{N}_$ .-]*$/u

const isLongText = (value: unknown): value is string => typeof value === 'string' && value.includes('\n')

const isFilled = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !(value instanceof Date) && Object.keys(value).length > 0

/** Texts stand in quotes, so that the text "1" and the number 1 differ. */
function shortText(value: unknown): string {
  if (typeof value === 'string') return JSON.stringify(value)
  if (Array.isArray(value)) return '[]'
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? String(value) : value.toISOString()
  return typeof value === 'object' && value !== null ? '{}' : String(value)
}
