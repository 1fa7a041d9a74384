// Readers for values of which nothing is known, above all thrown ones. None of them throws: describing a
// failure must never cause a second one.

/** An object that is no list. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** A record as a literal or JSON makes it: no list, date, file or other instance of a class. */
export function isPlainRecord(value: unknown): value is Record<string, unknown> {
  return isRecord(value) && [Object.prototype, null].includes(Object.getPrototypeOf(value))
}

/** The value's field; nothing when the value is no object or refuses to be read. */
export function fieldOf(value: unknown, name: string): unknown {
  if (typeof value !== 'object' || value === null) return undefined
  try {
    return (value as Record<string, unknown>)[name]
  } catch {
    // A getter that throws.
    return undefined
  }
}

/** The value's field when it is a text, else the empty text. */
export function textFieldOf(value: unknown, name: string): string {
  return stringOrEmpty(fieldOf(value, name))
}

/** The value as JSON; nothing when it cannot be written so. */
export function jsonOf(value: unknown): string | undefined {
  try {
    return JSON.stringify(value)
  } catch {
    // A circle, a big integer, or a `toJSON` that throws.
    return undefined
  }
}

/** `String(value)`, also for a record that has no text form. */
export function textOf(value: unknown): string {
  try {
    return String(value)
  } catch {
    // A record without a prototype, or whose `toString` is data.
    return '[object Object]'
  }
}

export function stringOrEmpty(value: unknown): string {
  return typeof value === 'string' ? value : ''
}

export function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value)
}
