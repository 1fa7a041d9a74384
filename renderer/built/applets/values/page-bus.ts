// Small named values that the parts of one page share, such as the selected row. Each part publishes in a scope of its
// own; all of it also stands in the scope of the whole page.
import { getOrMake } from '@quendal/data/remember'
import { listen, tellEach } from '@quendal/kit/listeners'
import { isRecord, jsonOf } from '@quendal/kit/unknown-value'
import { StormGuard } from './storm-guard'

export const PAGE_SCOPE = 'page'

/** Separates scope and name in a key. */
const NUL = '\0'

/** Keeps the values for a reload of the page. */
export interface PageValueStorage {
  load(): unknown
  /** True when they were kept. */
  save(values: Readonly<Record<string, unknown>>): boolean
}

export interface PageBus {
  read(scope: string, name: string): unknown
  /** Null removes the value. */
  publish(scope: string, name: string, value: unknown): void
  subscribe(scope: string, name: string, listener: () => void): () => void
  /** The listener is told of every change. */
  listen(listener: (scope: string, name: string) => void): () => void
  entries(): [scope: string, name: string, value: unknown][]
}

/** Names with two underscores are a part's private affair. */
export const isShared = (scope: string, name: string) => scope === PAGE_SCOPE || !name.startsWith('__')

export function createPageBus(storage?: PageValueStorage): PageBus {
  const loaded = storage?.load()
  const values = new Map<string, unknown>(isRecord(loaded) ? Object.entries(loaded) : [])
  const subscribers = new Map<string, Set<() => void>>()
  const listeners = new Set<(scope: string, name: string) => void>()
  const guards = new Map<string, StormGuard>()
  let hasWarned = false

  /** Whether that was a change. Parts publish new objects that hold the same all the time. */
  function set(key: string, value: unknown): boolean {
    const before = values.get(key)
    if (Object.is(before, value)) return false
    if (value === null || value === undefined) return values.delete(key)
    const json = jsonOf(value)
    if (values.has(key) && json !== undefined && json === jsonOf(before)) return false
    values.set(key, value)
    return true
  }

  function save() {
    if (!storage || storage.save(Object.fromEntries(values)) || hasWarned) return
    hasWarned = true
    console.warn("[page bus] this tab could not keep the page's values for a reload")
  }

  function tell(scope: string, name: string) {
    const key = scope + NUL + name
    const called = `"${scope}/${name}"`
    if (getOrMake(guards, key, () => new StormGuard()).isStorm()) {
      const why = 'a part may be publishing a new value on every render'
      console.warn(`[page bus] ${called} changed more than 60 times in a second: ${why}`)
    }
    const complaint = `[page bus] a listener of ${called} threw`
    tellEach(subscribers.get(key) ?? [], complaint, (hear) => hear())
    tellEach(listeners, complaint, (hear) => hear(scope, name))
  }

  return {
    read: (scope, name) => values.get(scope + NUL + name),
    publish(scope, name, value) {
      const places = scope !== PAGE_SCOPE && isShared(scope, name) ? [scope, PAGE_SCOPE] : [scope]
      const changed = places.filter((place) => set(place + NUL + name, value))
      if (changed.length === 0) return
      save()
      for (const place of changed) tell(place, name)
    },
    subscribe: (scope, name, listener) =>
      listen(
        getOrMake(subscribers, scope + NUL + name, () => new Set()),
        listener,
      ),
    listen: (listener) => listen(listeners, listener),
    entries: () =>
      [...values].map(([key, value]) => {
        const end = key.indexOf(NUL)
        return [key.slice(0, end), key.slice(end + 1), value]
      }),
  }
}
