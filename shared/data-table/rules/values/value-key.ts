import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { stableJson } from '@quendal/kit/stable-json'
import { isEmptyValue } from './empty-value'

const EMPTY_KEY = 'empty'

const ownKeys = new WeakMap<object, string>()
let lastOwnKey = 0

/** A key for an object that can't be written as text. No other object has the same. */
function ownKeyOf(value: object): string {
  const key = ownKeys.get(value) ?? String(++lastOwnKey)
  ownKeys.set(value, key)
  return key
}

function objectKey(value: object): string {
  if (value instanceof Date) return `d:${Number.isNaN(value.getTime()) ? 'invalid' : value.toISOString()}`
  // An object that holds itself can't be written as text.
  return `o:${nullIfThrown(() => stableJson(value)) ?? ownKeyOf(value)}`
}

/** A text that is the same for the same values, and differs between types: the text "1" is not the number. */
export function groupValueKey(value: unknown): string {
  if (isEmptyValue(value)) return EMPTY_KEY
  switch (typeof value) {
    case 'string':
      return `s:${value}`
    case 'number':
      return `n:${value}`
    case 'boolean':
      return `b:${value}`
    case 'bigint':
      return `i:${value}`
    case 'symbol':
      return `y:${String(value)}`
    case 'function':
      return `f:${ownKeyOf(value)}`
    default:
      return objectKey(value as object)
  }
}
