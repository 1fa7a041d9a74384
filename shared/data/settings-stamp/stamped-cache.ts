/*
 * Stores each value with the stamp that was read before its load began. If the settings change
 * during the load, the value carries the old stamp and is loaded again once the new one is seen.
 * Loads under way are kept apart from stored values, so that callers of one key can share them.
 */
import type { SettingsFamily, SettingsStamp } from './stamp'

/** Caches values until the server's stamp changes. */
export interface StampedCache<Value> {
  get(key: string, load: () => Promise<Value>): Promise<Value>
  peek(key: string): Value | undefined
  put(key: string, value: Value): void
  clear(): void
}

interface StampedCacheOptions<Value> {
  readonly maxEntries?: number
  /**
   * A value that this turns down is still returned by `get`, just not stored.
   */
  readonly keep?: (value: Value) => boolean
  /** How long a value is served while no stamp is known. */
  readonly unknownStampTtlMs?: number
  readonly now?: () => number
}

export function stampedCache<Value>(
  stamps: SettingsStamp | null,
  family: SettingsFamily,
  { maxEntries = 2000, keep = () => true, unknownStampTtlMs = 0, now = Date.now }: StampedCacheOptions<Value> = {},
): StampedCache<Value> {
  const entries = new Map<string, { readonly stamp: string | null; readonly at: number; readonly value: Value }>()
  const loads = new Map<string, Promise<Value>>()

  function store(key: string, stamp: string | null, value: Value): void {
    // A `Map` keeps a key's first position when it is set again, so the key is deleted first to
    // make it the newest.
    entries.delete(key)
    entries.set(key, { stamp, at: now(), value })
    for (const oldest of entries.keys()) {
      if (entries.size <= maxEntries) break
      entries.delete(oldest)
    }
  }

  async function loadInto(key: string, stamp: string | null, loading: Promise<Value>): Promise<Value> {
    loads.set(key, loading)
    try {
      const value = await loading
      // After a `clear`, what was on its way is out of date too.
      if (loads.get(key) === loading && keep(value)) store(key, stamp, value)
      return value
    } finally {
      // After a `clear`, a newer load may stand under this key and must stay.
      if (loads.get(key) === loading) loads.delete(key)
    }
  }

  return {
    async get(key, load) {
      const stamp = stamps && (await stamps.current(family))
      if (!stamps || (!stamp && unknownStampTtlMs <= 0)) return load()
      const cached = entries.get(key)
      // With a known stamp, age does not matter.
      if (cached && (stamp ? cached.stamp === stamp : now() - cached.at < unknownStampTtlMs)) return cached.value
      return loads.get(key) ?? loadInto(key, stamp, load())
    },
    peek(key) {
      const [stamp, cached] = [stamps?.peek(family), entries.get(key)]
      return stamp && cached?.stamp === stamp ? cached.value : undefined
    },
    put(key, value) {
      const stamp = stamps?.peek(family)
      if (stamp) store(key, stamp, value)
    },
    clear() {
      entries.clear()
      loads.clear()
    },
  }
}
