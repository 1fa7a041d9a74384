import { useSyncExternalStore } from 'react'

const neverChanges = () => () => {}

/** True in a page from its first draw; false on a server and while a server's markup is hydrated. */
export function useIsClient(): boolean {
  return useSyncExternalStore(
    neverChanges,
    () => true,
    () => false,
  )
}
