/** Each operation may end at once or later. */
export interface SessionStorage {
  getItem(key: string): string | null | Promise<string | null>
  setItem(key: string, text: string): void | Promise<void>
  removeItem(key: string): void | Promise<void>
}

/**
 * The methods share one Map by closure and use no `this`, so they also work when detached. Every
 * call makes a new, empty store.
 */
export function memoryStorage(): SessionStorage & { size(): number } {
  const items = new Map<string, string>()
  return {
    getItem: (key) => items.get(key) ?? null,
    setItem: (key, text) => void items.set(key, text),
    removeItem: (key) => void items.delete(key),
    size: () => items.size,
  }
}
