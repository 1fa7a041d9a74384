/** How many entries a page remembers of one kind, unless said otherwise. */
export const REMEMBERED_MAX = 500

/** Lets the oldest entries leave until no more than `max` are held. */
export function capAt<Key>(held: Map<Key, unknown> | Set<Key>, max = REMEMBERED_MAX): void {
  for (const oldest of held.keys()) {
    if (held.size <= max) return
    held.delete(oldest)
  }
}

/** Holds the value as the newest entry. */
export function remember<Key, Value>(held: Map<Key, Value>, key: Key, value: Value, max = REMEMBERED_MAX): void {
  held.delete(key)
  capAt(held.set(key, value), max)
}

export function rememberKey<Key>(held: Set<Key>, key: Key): void {
  held.delete(key)
  capAt(held.add(key))
}

/** What is held under the key, made at the first ask. */
export function heldOrMade<Key, Value>(held: Map<Key, Value>, key: Key, make: () => Value): Value {
  const value = held.get(key) ?? make()
  held.set(key, value)
  return value
}
