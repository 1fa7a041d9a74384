import { hostStoreVersion, subscribeHost } from '@quendal/rich-content/host'
import { useCallback, useSyncExternalStore } from 'react'
import { componentRegistry, kindRegistry } from './'

/** More changes of a kind than any page lives to see. */
const HOST_STEP = 1_000_000

/** Changes whenever more may be known of the kind, and draws the caller again. 0 without a kind. */
export function useKindVersion(kind: string | null | undefined): number {
  const version = () =>
    kind
      ? hostStoreVersion() * HOST_STEP + kindRegistry.getKindVersion(kind) + componentRegistry.getKindVersion(kind)
      : 0
  const subscribe = useCallback(
    (tell: () => void) => {
      if (!kind) return () => {}
      const listen = () => [kindRegistry.subscribeKind(kind, tell), componentRegistry.subscribeKind(kind, tell)]
      const stopAll = (stops: readonly (() => void)[]) => {
        for (const stop of stops) stop()
      }
      let stops = listen()
      const stopHost = subscribeHost(() => {
        // The host may have brought registries of its own.
        stopAll(stops)
        stops = listen()
        tell()
      })
      return () => stopAll([...stops, stopHost])
    },
    [kind],
  )
  return useSyncExternalStore(subscribe, version, () => 0)
}
