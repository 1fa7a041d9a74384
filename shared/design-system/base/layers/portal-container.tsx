import { createStore } from '@quendal/kit/listeners'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { useKeptElement } from '../kept-portal/kept-portal'
import { getTopLayerHost, subscribeTopLayerHost } from './top-layer-host'
import { useChosenAtOpening } from './use-chosen-at-opening'

/** Left out: the nearest provider's. Null: the page's body. */
export type PortalContainer = Element | DocumentFragment | null

/** Holds `undefined` until its provider has had the time to get its element. */
const containerStore = (first: PortalContainer | undefined) =>
  createStore(first, '[design-system] an overlay threw when its container changed')

const StoreContext = sharedContext('quendal.design-system.portal-container-store', containerStore(null))

export function PortalContainerProvider(props: { container?: PortalContainer; children?: ReactNode }) {
  const { container = null, children } = props
  const [store] = useState(() => containerStore(undefined))
  // An owner learns of its element in the first commit and hands it in with the second.
  const [settled, setSettled] = useState(container !== null)
  useEffect(() => setSettled(true), [])
  useLayoutEffect(() => {
    if (container || settled) store.set(container)
  }, [store, container, settled])
  return <StoreContext value={store}>{children}</StoreContext>
}

const noElement = () => null

function useContainerNow(explicit: PortalContainer | undefined, inherited?: PortalContainer) {
  const store = use(StoreContext)
  const provided = useSyncExternalStore(store.subscribe, store.get, noElement)
  const host = useSyncExternalStore(subscribeTopLayerHost, getTopLayerHost, noElement)
  const near = (inherited === undefined ? provided : inherited) ?? null
  const container = explicit !== undefined ? explicit : host && !host.contains(near) ? host : near
  const waiting = explicit === undefined && provided === undefined
  return { container, host, isInHost: host?.contains(container) === true, waiting }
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
  // What was opened over a full-screen view lies inside it, and must leave it when the view is closed.
  const home = chosen.host === now.host ? chosen.container : (now.container ?? document.body)
  const kept = useKeptElement(chosen.isInHost ? home : null)
  const container = open === undefined ? now.container : chosen.isInHost && kept ? kept : chosen.container
  return { container, waiting: now.waiting && open !== false }
}
