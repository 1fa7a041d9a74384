import type { FirstScreenBridge, FirstScreenState } from '@quendal/bridges/contract'
import { createStore } from '@quendal/kit/listeners'
import { replaceEqualDeep } from '@tanstack/react-query'
import { useSyncExternalStore } from 'react'
import { stateReader } from '../state-reader'

/** The newest state that the desktop process has sent. */
export interface FirstScreenStore {
  readonly bridge: FirstScreenBridge
  /** Null until the first state has come. */
  state(): FirstScreenState | null
  subscribe(listener: () => void): () => void
  read(): Promise<void>
  /** Waits for the newest read, and begins none. */
  caughtUp(): Promise<void>
}

/** Make one for each page: the bridge's listener cannot be removed, so no component may own it. */
export function createFirstScreenStore(bridge: FirstScreenBridge): FirstScreenStore {
  const store = createStore<FirstScreenState | null>(null, 'A reader of the first screen threw')
  let reading = Promise.resolve()

  const readState = stateReader(
    () => bridge.state(),
    (answer) => {
      // What is equal keeps its identity, so that React draws again only what has changed.
      store.set(replaceEqualDeep(store.get(), answer))
    },
  )
  function read(): Promise<void> {
    reading = readState()
    return reading
  }
  bridge.onChanged(read)

  return {
    bridge,
    state: store.get,
    subscribe: store.subscribe,
    read,
    caughtUp: () => reading,
  }
}

export function useFirstScreenState(store: FirstScreenStore): FirstScreenState | null {
  return useSyncExternalStore(store.subscribe, store.state)
}
