import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { getTopLayerHost, subscribeTopLayerHost } from './top-layer-host'
import { useChosenAtOpening } from './use-chosen-at-opening'

/** Left out: the nearest provider's. Null: the page's body. */
export type PortalContainer = Element | DocumentFragment | null

/** Holds `undefined` until its provider has had the time to get its element. */
function createStore(initial: PortalContainer | undefined) {
  let current = initial
  const listeners = new Set<() => void>()
  return {
    get: () => current,
    set(container: PortalContainer) {
      if (container === current) return
      current = container
      for (const listener of listeners) listener()
    },
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}

const StoreContext = sharedContext('quendal.design-system.portal-container-store', createStore(null))

export function PortalContainerProvider(props: { container?: PortalContainer; children?: ReactNode }) {
  const { container = null, children } = props
  const [store] = useState(() => createStore(undefined))
  // An owner learns of its element in the first commit and hands it in with the second.
  const [settled, setSettled] = useState(container !== null)
  useEffect(() => setSettled(true), [])
  useLayoutEffect(() => {
    if (container || settled) store.set(container)
  }, [store, container, settled])
  return <StoreContext value={store}>{children}</StoreContext>
}

const none = () => null

function useContainerNow(explicit: PortalContainer | undefined, inherited?: PortalContainer) {
  const store = use(StoreContext)
  const provided = useSyncExternalStore(store.subscribe, store.get, none)
  const host = useSyncExternalStore(subscribeTopLayerHost, getTopLayerHost, none)
  if (explicit !== undefined) return { container: explicit, host, waiting: false }
  const container = (inherited === undefined ? provided : inherited) ?? null
  return { container: host && !host.contains(container) ? host : container, host, waiting: provided === undefined }
}

/** The given container, else the nearest provider's; the top layer host when that would lie behind it. */
export const usePortalContainer = (container?: PortalContainer): PortalContainer => useContainerNow(container).container

/**
 * The container of one opening, since a portal whose container changes is mounted anew. `waiting` while an overlay
 * that is open from the start must not draw yet. Without `open` the container is the one of the moment.
 * `inherited` stands in the place of the provider's.
 */
export function useOverlayContainer(
  open: boolean | undefined,
  explicit?: PortalContainer,
  inherited?: PortalContainer,
) {
  const now = useContainerNow(explicit, inherited)
  const chosen = useChosenAtOpening(open === true && !now.waiting, now)
  const lostItsHost = chosen.host !== now.host && chosen.host?.contains(chosen.container) === true
  const { container } = open === undefined || lostItsHost ? now : chosen
  return { container, waiting: now.waiting && open !== false }
}
