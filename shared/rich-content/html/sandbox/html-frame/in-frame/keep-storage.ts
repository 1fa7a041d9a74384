/** Without an origin a page has no storage and no cookies, and one that counts on them would stop at its first line. */
export function keepStorage(): void {
  function memoryStorage(): Storage {
    const kept = new Map<string, string>()
    return {
      get length() {
        return kept.size
      },
      key: (index) => [...kept.keys()][index] ?? null,
      getItem: (key) => kept.get(String(key)) ?? null,
      setItem: (key, value) => void kept.set(String(key), String(value)),
      removeItem: (key) => void kept.delete(String(key)),
      clear: () => kept.clear(),
    }
  }
  function replace(owner: object, name: string, own: PropertyDescriptor): void {
    try {
      Object.defineProperty(owner, name, { configurable: true, ...own })
    } catch {
      // The page then meets the engine's own refusal.
    }
  }

  for (const name of ['localStorage', 'sessionStorage'] as const) {
    try {
      void window[name].length
    } catch {
      replace(window, name, { value: memoryStorage() })
      console.info(`[orvek] ${name} is in memory on this page (it resets on reload).`)
    }
  }
  try {
    void document.cookie
  } catch {
    replace(document, 'cookie', { get: () => '', set: () => {} })
  }
}
