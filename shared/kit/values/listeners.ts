/** Adds the listener and returns the function that removes it. */
export function listen<Listener>(listeners: Set<Listener>, listener: Listener): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Tells every listener, even if one of them throws or leaves meanwhile. What it throws is logged after `complaint`. */
export function tellEach<Listener>(
  listeners: Iterable<Listener>,
  complaint: string,
  tell: (listener: Listener) => void,
): void {
  for (const listener of [...listeners]) {
    try {
      tell(listener)
    } catch (failure) {
      console.error(complaint, failure)
    }
  }
}

export interface Listeners<Told extends readonly unknown[] = []> {
  readonly size: number
  subscribe(listener: (...told: Told) => void): () => void
  tell(...told: Told): void
}

/** The complaint says in the log whose listener has thrown. */
export function createListeners<Told extends readonly unknown[] = []>(complaint: string): Listeners<Told> {
  const listeners = new Set<(...told: Told) => void>()
  return {
    get size() {
      return listeners.size
    },
    subscribe: (listener) => listen(listeners, listener),
    tell: (...told) => tellEach(listeners, complaint, (listener) => listener(...told)),
  }
}

/** One value, and those who show it: `useSyncExternalStore(store.subscribe, store.get)`. */
export interface Store<Value> {
  get(): Value
  /** Listeners hear only of another value. So hand in a new object, and leave the old one as it is. */
  set(value: Value): void
  subscribe(listener: () => void): () => void
}

export function createStore<Value>(first: Value, complaint: string): Store<Value> {
  const { subscribe, tell } = createListeners(complaint)
  let current = first
  return {
    subscribe,
    get: () => current,
    set(value) {
      if (Object.is(value, current)) return
      current = value
      tell()
    },
  }
}
