import { isPlainRecord } from '@quendal/kit/unknown-value'
import { withoutUnseenText } from '@quendal/kit/unseen-text'
import { type ExactNumber, isExactNumber } from '@quendal/rich-content/json-text/format'
import { pointerStep } from './json-pointer'
import { TransferError } from './transfer-error'

/** A number that JavaScript can't hold, such as a long id, keeps its own digits. */
export type TransferJson =
  null | string | number | boolean | ExactNumber | readonly TransferJson[] | { readonly [key: string]: TransferJson }

export type TransferRow = { readonly [key: string]: TransferJson }

export interface TransferJsonOptions {
  /** Leaves out members without a value, which are refused otherwise. */
  readonly omitUndefinedObjectProperties?: boolean
}

/**
 * A copy that holds nothing but plain JSON, without words that nobody sees. Whatever isn't JSON is refused, by its place under
 * the pointer.
 */
export function toTransferJson(value: unknown, options: TransferJsonOptions = {}, pointer = ''): TransferJson {
  const ancestors = new Set<object>()
  const refuse = (message: string, at: string, code = 'unsupported-value') => new TransferError(code, message, at)

  function copy(part: unknown, at: string): TransferJson {
    if (typeof part === 'string') return withoutUnseenText(part)
    if (part === null || typeof part === 'boolean') return part
    if (typeof part === 'number') {
      if (!Number.isFinite(part)) throw refuse('Only finite numbers are transferable', at)
      return part
    }
    if (typeof part !== 'object') throw refuse('Unsupported value', at)
    if (isExactNumber(part)) return part
    if (ancestors.has(part)) throw refuse('Circular values cannot be transferred', at, 'circular-value')
    ancestors.add(part)
    const copied = Array.isArray(part) ? copyList(part, at) : copyRecord(part, at)
    ancestors.delete(part)
    return copied
  }

  function copyList(list: readonly unknown[], at: string): TransferJson {
    return Array.from(list, (item, index) => {
      const place = at + pointerStep(index)
      if (!(index in list)) throw refuse('Sparse arrays cannot be transferred', place)
      return copy(item, place)
    })
  }

  function copyRecord(record: object, at: string): TransferJson {
    if (!isPlainRecord(record)) throw refuse('Only plain JSON objects are transferable', at)
    const members = Object.entries(record).filter(
      ([, member]) => member !== undefined || !options.omitUndefinedObjectProperties,
    )
    return Object.fromEntries(members.map(([key, member]) => [key, copy(member, at + pointerStep(key))]))
  }

  return copy(value, pointer)
}
