// What guides read of values that a model has written, and of states that anybody may have stored.
import { isRecord } from '@quendal/kit/unknown-value'

export type Fields = Readonly<Record<string, unknown>>

/**
 * The records of a list; none when the value isn't a list. A row that is only a text becomes a record with that text in
 * `textField`.
 */
export const rowsOf = (value: unknown, textField: string): readonly Fields[] =>
  Array.isArray(value)
    ? value.flatMap((row) => (isRecord(row) ? [row] : typeof row === 'string' ? [{ [textField]: row }] : []))
    : []

/** The texts of a list; none for what is no list. */
export const textsOf = (value: unknown): readonly string[] =>
  Array.isArray(value) ? value.filter((item) => typeof item === 'string') : []

/**
 * Names the rows of a value, so that a press marks one of them and no other. A row keeps the id that it was given, unless
 * that is missing or a row before it has the same.
 */
export function createIdGiver(): (given: unknown, fallback: string) => string {
  const taken = new Set<string>()
  return (given, fallback) => {
    const wanted = typeof given === 'number' ? String(given) : typeof given === 'string' && given ? given : fallback
    let id = wanted
    for (let count = 2; taken.has(id); count++) id = `${wanted} (${count})`
    taken.add(id)
    return id
  }
}
