// Places in JSON values, as RFC 6901 writes them: "/rows/0/a~1b" is the member "a/b" of the first row.
import { isRecord } from '@quendal/kit/unknown-value'
import { TransferError } from './transfer-error'

/** One step of a JSON pointer, such as "/name". */
export const pointerStep = (key: string | number): string =>
  `/${String(key).replaceAll('~', '~0').replaceAll('/', '~1')}`

export function checkPointer(pointer: string): string {
  if (/^(?:\/(?:[^~]|~[01])*)?$/.test(pointer)) return pointer
  throw new TransferError('invalid-path', 'Expected an RFC 6901 JSON pointer', pointer)
}

/** Whether the place is the other one, or lies in it. */
export const isWithin = (pointer: string, other: string): boolean =>
  pointer === other || pointer.startsWith(`${other}/`)

/** The value at that place; nothing where there is none. */
export function readPointer(value: unknown, pointer: string): unknown {
  if (pointer === '') return value
  let found = value
  for (const escaped of pointer.split('/').slice(1)) {
    const step = escaped.replaceAll('~1', '/').replaceAll('~0', '~')
    if (Array.isArray(found)) found = found[Number(step)]
    else found = isRecord(found) && Object.hasOwn(found, step) ? found[step] : undefined
  }
  return found
}
