/** A map or set that only remembers things keeps so many of them, unless said otherwise. */
const REMEMBERED_MAX = 500

/** Deletes the oldest entries until no more than `max` are left. */
export function capAt<Key>(map: Map<Key, unknown> | Set<Key>, max = REMEMBERED_MAX): void {
  for (const oldest of map.keys()) {
    if (map.size <= max) return
    map.delete(oldest)
  }
}

/** Sets the value as the newest entry. */
export function remember<Key, Value>(map: Map<Key, Value>, key: Key, value: Value, max = REMEMBERED_MAX): void {
  map.delete(key)
  capAt(map.set(key, value), max)
}

export function rememberKey<Key>(map: Set<Key>, key: Key): void {
  map.delete(key)
  capAt(map.add(key))
}

export function getOrMake<Key, Value>(map: Map<Key, Value>, key: Key, make: () => Value): Value {
  const value = map.get(key) ?? make()
  map.set(key, value)
  return value
}
