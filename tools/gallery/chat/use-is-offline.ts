/*
 * Tells a component whether the page is offline, asking `isOffline` again at each `online` or
 * `offline` event of the window.
 */
import { isOffline } from '@quendal/kit/net-errors'
import { useSyncExternalStore } from 'react'

function subscribe(listener: () => void): () => void {
  const events = ['online', 'offline']
  for (const event of events) window.addEventListener(event, listener)
  return () => {
    for (const event of events) window.removeEventListener(event, listener)
  }
}

export const useIsOffline = () => useSyncExternalStore(subscribe, isOffline)
