/*
 * Keeps page storage in a Map, so each call gives a test its own empty storage.
 */
import type { PageStorage } from '@quendal/kit/page-storage'

export function storageInMemory(): PageStorage {
  const items = new Map<string, string>()
  return {
    getItem: (key) => items.get(key) ?? null,
    setItem: (key, value) => void items.set(key, value),
    removeItem: (key) => void items.delete(key),
  }
}
