import { textOf } from '@quendal/kit/unknown-value'

let objectCount = 0
const numbers = new WeakMap<object, number>()

function numberOf(value: object): number {
  const known = numbers.get(value)
  if (known !== undefined) return known
  objectCount += 1
  numbers.set(value, objectCount)
  return objectCount
}

/** Two values with one key are drawn alike. An object that JSON can't hold is like itself alone. */
export function valueKeyOf(value: unknown): string {
  try {
    return JSON.stringify(value) ?? ''
  } catch {
    // A circle, or a big integer.
    return typeof value === 'object' && value !== null ? `#${numberOf(value)}` : textOf(value)
  }
}
