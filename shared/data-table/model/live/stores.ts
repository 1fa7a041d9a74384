import { createStore, type Store } from '@quendal/kit/listeners'
import { useLayoutEffect, useState, useSyncExternalStore } from 'react'

const COMPLAINT = '[OrvekDataTable] A listener of the table threw'

/** A store for the life of the table. */
export function useOwnStore<Value>(first: () => Value): Store<Value> {
  const [store] = useState(() => createStore(first(), COMPLAINT))
  return store
}

/** A store that holds what was drawn last. Rows that read from it draw anew alone, before the browser paints. */
export function useMirrorStore<Value>(value: Value): Store<Value> {
  const store = useOwnStore(() => value)
  useLayoutEffect(() => store.set(value), [store, value])
  return store
}

/** What `select` takes from the store. It must give the same thing again while that hasn't changed. */
export function useStored<Value, Taken>(store: Store<Value>, select: (value: Value) => Taken): Taken {
  const read = () => select(store.get())
  return useSyncExternalStore(store.subscribe, read, read)
}
