/*
 * Copies records deeply, freezes the copies and refuses ids that are blank or taken, across all
 * lists given in one call. Plain objects and arrays are rebuilt, while primitives, functions and
 * marked components pass through unchanged. The first record that breaks a rule ends the call with
 * an error, so there is no partial result.
 */
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { pointerStep } from './json-pointer'
import { TransferError } from './transfer-error'

/** React marks its elements and components with a symbol. They are kept as they are. */
const isComponent = (value: object) => typeof Object.getOwnPropertyDescriptor(value, '$$typeof')?.value === 'symbol'

/** Frozen copies of all records. Each needs an id that no other one has. */
export function checkRegistrations<Record extends { readonly id: string }>(
  ...lists: readonly (readonly Record[])[]
): readonly Record[] {
  const ids = new Set<string>()
  const records = lists.flat().map((given) => {
    // Copying comes before the id is read, because it refuses accessors: the id that is checked is
    // then the one that is kept.
    const record = frozenCopy(given, 'registration', []) as Record
    if (!record.id.trim() || ids.has(record.id)) {
      const message = `Transfer id ${JSON.stringify(record.id)} is empty or registered more than once`
      throw new TransferError('duplicate-registration', message)
    }
    ids.add(record.id)
    return record
  })
  return Object.freeze(records)
}

function frozenCopy(value: unknown, path: string, ancestors: readonly object[]): unknown {
  if (typeof value !== 'object' || value === null || isComponent(value)) return value
  const refusal = (message: string, at = path) => new TransferError('unsupported-registration-metadata', message, at)
  // Holds just the objects on the way down to this value, so one object used in two places is
  // copied twice and not taken for a circle.
  if (ancestors.includes(value)) throw refusal('Circular transfer registration metadata is unsupported')
  const within = [...ancestors, value]
  if (Array.isArray(value)) {
    return Object.freeze(value.map((item, index) => frozenCopy(item, path + pointerStep(index), within)))
  }
  if (!isPlainRecord(value)) throw refusal('Transfer registration metadata must use plain objects and arrays')
  const copy = Object.create(Object.getPrototypeOf(value))
  for (const key of Reflect.ownKeys(value)) {
    const at = path + pointerStep(String(key))
    // The descriptor shows a getter without running it. Reflect.ownKeys also finds symbols and
    // members that aren't enumerable.
    const descriptor = Object.getOwnPropertyDescriptor(value, key)
    if (!descriptor || !('value' in descriptor)) {
      throw refusal('Transfer registration metadata cannot use accessors', at)
    }
    const { enumerable = false } = descriptor
    // Unlike an assignment, this makes an own member even of the key "__proto__".
    Object.defineProperty(copy, key, { value: frozenCopy(descriptor.value, at, within), enumerable })
  }
  return Object.freeze(copy)
}
