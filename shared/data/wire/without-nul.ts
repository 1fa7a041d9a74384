import { isPlainRecord } from '@quendal/kit/unknown-value'

function scrubbed(value: unknown): unknown {
  if (typeof value === 'string') return value.replaceAll('\u0000', '')
  if (Array.isArray(value)) {
    const items = value.map(scrubbed)
    return items.some((item, index) => !Object.is(item, value[index])) ? items : value
  }
  if (!isPlainRecord(value)) return value
  let changed = false
  const entries = Object.entries(value).map(([key, member]) => {
    const entry = [withoutNul(key), scrubbed(member)] as const
    changed ||= entry[0] !== key || !Object.is(entry[1], member)
    return entry
  })
  // Unlike an assignment, this keeps a key `__proto__` as an ordinary member.
  return changed ? Object.fromEntries(entries) : value
}

/** Takes out U+0000, for which the database would refuse the whole statement. Other values are returned unchanged. */
export const withoutNul = <Value>(value: Value) => scrubbed(value) as Value
