import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { textOf } from '@quendal/kit/unknown-value'

/**
 * Any value as JSON that people can read. An object inside itself reads "[circular]", a big integer as its digits, and
 * what JSON can't hold at all as its text form.
 */
export function readableJson(value: unknown, indent: number | undefined = 2): string {
  // The objects that lead to the one being written, from the root.
  const path: unknown[] = []
  function writable(this: unknown, _key: string, member: unknown): unknown {
    if (typeof member === 'bigint') return String(member)
    if (typeof member !== 'object' || member === null) return member
    while (path.length > 0 && path.at(-1) !== this) path.pop()
    if (path.includes(member)) return '[circular]'
    path.push(member)
    return member
  }
  return nullIfThrown(() => JSON.stringify(value, writable, indent)) ?? textOf(value)
}
