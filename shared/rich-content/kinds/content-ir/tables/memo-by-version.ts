/** The remembered value as long as the version stays the same, else a new one. */
export function memoByVersion<Key, Value>(
  memory: Map<Key, { readonly version: unknown; readonly value: Value }>,
  key: Key,
  version: unknown,
  compute: () => Value,
): Value {
  const known = memory.get(key)
  if (known && Object.is(known.version, version)) return known.value
  const value = compute()
  memory.set(key, { version, value })
  return value
}
