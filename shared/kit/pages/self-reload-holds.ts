import { globalSlot } from '../values/global-slot'

// A page that would reload by itself waits while somebody holds it, such as for an answer that is streaming in.

interface Holds {
  readonly holds: Set<object>
  /** Called when the last hold is gone. */
  readonly released: Set<() => void>
}

const pageHolds = () =>
  globalSlot<Holds>('quendal.kit.self-reload-holds', () => ({ holds: new Set(), released: new Set() }))

/** Returns the function that lets go. */
export function holdSelfReload(): () => void {
  const { holds, released } = pageHolds()
  const token = {}
  holds.add(token)
  return () => {
    if (!holds.delete(token) || holds.size > 0) return
    for (const listener of [...released]) {
      try {
        listener()
      } catch (failure) {
        console.error('change-listener: a listener for the released reload hold threw', failure)
      }
    }
  }
}

/** Calls back once, as soon as nobody holds the page. Returns the function that calls it off. */
export function whenReloadIsFree(callback: () => void): () => void {
  const { holds, released } = pageHolds()
  if (holds.size === 0) {
    callback()
    return () => {}
  }
  const listener = () => {
    released.delete(listener)
    callback()
  }
  released.add(listener)
  return () => void released.delete(listener)
}
