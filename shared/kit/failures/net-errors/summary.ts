/*
 * Boils any thrown value down to one line by trying ever weaker sources: the value's own fields,
 * then a message nested inside it, then its JSON, then the fallback. Nested values are searched
 * only when the value has no telling field itself.
 */
import { fieldOf, jsonOf, textFieldOf } from '../../values/unknown-value'

const NESTING_FIELDS = ['error', 'exception', 'cause']
const LEVELS_SEARCHED = 5

/** Any thrown value as one line, for logs and error details. People are shown `peopleErrorSentence` instead. */
export function summarizeError(value: unknown, fallback = 'An unexpected error occurred'): string {
  if (!value) return 'Unknown error'
  if (typeof value === 'string') return value
  if (typeof value !== 'object') return fallback
  // A real Error gives its message alone; its code and cause are left out.
  if (value instanceof Error) return textFieldOf(value, 'message') || fallback
  // One own part is enough to end the search: `{ code: 'X', cause: { message: 'Deep' } }` becomes
  // "Code: X".
  return ownParts(value).join(' · ') || nestedMessage(value, LEVELS_SEARCHED) || tellingJson(value) || fallback
}

function ownParts(record: object): string[] {
  const hint = textFieldOf(record, 'hint')
  const code = textFieldOf(record, 'code')
  return [
    messageOrDetail(record) || textFieldOf(fieldOf(record, 'detail'), 'message'),
    textFieldOf(record, 'details'),
    hint && `Hint: ${hint}`,
    code && `Code: ${code}`,
  ].filter(Boolean)
}

function messageOrDetail(value: unknown): string {
  return textFieldOf(value, 'message') || textFieldOf(value, 'detail')
}

function nestedMessage(value: unknown, levelsLeft: number): string {
  // The limit also ends the search in a value that contains itself.
  if (levelsLeft === 0 || typeof value !== 'object') return ''
  for (const name of NESTING_FIELDS) {
    const nested = fieldOf(value, name)
    const message =
      typeof nested === 'string' ? nested : messageOrDetail(nested) || nestedMessage(nested, levelsLeft - 1)
    if (message) return message
  }
  return ''
}

function tellingJson(record: object): string | undefined {
  const json = jsonOf(record)
  return json === '{}' ? undefined : json
}
