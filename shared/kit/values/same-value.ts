import { stableJson } from './stable-json'

const isEmpty = (value: unknown) => value == null || value === ''

/** Whether two stored values are the same to a person. */
export function sameValue(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (isEmpty(one) || isEmpty(other)) return isEmpty(one) && isEmpty(other)
  if (typeof one !== 'object' && typeof other !== 'object') return false
  return writtenAlike(one, other)
}

/** The store hands an object's members back in an order of its own. */
function writtenAlike(one: unknown, other: unknown): boolean {
  try {
    return stableJson(one) === stableJson(other)
  } catch {
    // A value that contains itself, or a big integer, can't be written as JSON.
    return false
  }
}
