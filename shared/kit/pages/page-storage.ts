/** What this package uses of a page's local or session storage. */
export interface PageStorage {
  getItem(key: string): string | null
  setItem(key: string, value: string): void
  removeItem(key: string): void
}

/** Nothing outside a page, and nothing in a page that is denied its storage (there, even looking throws). */
export function pageStorage(name: 'localStorage' | 'sessionStorage'): PageStorage | undefined {
  try {
    return (globalThis as Partial<Record<typeof name, PageStorage | null>>)[name] ?? undefined
  } catch {
    return undefined
  }
}

/** The JSON kept under a key. What is missing, unreadable or no JSON counts as nothing. */
export function storedJson(storage: PageStorage | undefined, key: string): unknown {
  try {
    return JSON.parse(storage?.getItem(key) ?? '')
  } catch {
    return undefined
  }
}
