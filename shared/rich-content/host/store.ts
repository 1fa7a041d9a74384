// Rich content never imports the page around it. What only that page can give is read from here by name.

import { globalSlot } from '@quendal/kit/global-slot'
import { listen, tellEach } from '@quendal/kit/listeners'
import { useSyncExternalStore } from 'react'

/**
 * What an embedding can give, by name. Every reader has a fallback of its own, so all of it may be missing. Whoever reads
 * a name adds it here, by `declare module '@quendal/rich-content/store'`; those of this package stand in `capabilities`.
 */
// biome-ignore lint/suspicious/noEmptyInterface: others fill it.
export interface HostCapabilities {}

export type HostLayer = 'default' | 'app'

export interface HostStoreRecord {
  readonly host: Partial<HostCapabilities>
  /** Changes with everything here, and when the host's loader has settled. */
  version: number
  readonly listeners: Set<() => void>
  layers?: Partial<Record<HostLayer, Partial<HostCapabilities>>>
}

export const getHostStore = (): HostStoreRecord =>
  globalSlot('quendal.rich-content.host', () => ({ host: {}, version: 0, listeners: new Set() }))

export function tellHostChanged(): void {
  const store = getHostStore()
  store.version += 1
  tellEach(store.listeners, '[@quendal/rich-content] a listener of the host store threw', (listener) => listener())
}

/** Without a subscription: for callers outside a component, and for what is read once. */
export function readHostCapability<Name extends keyof HostCapabilities>(
  name: Name,
): HostCapabilities[Name] | undefined {
  return getHostStore().host[name]
}

/** The entry of one layer, for readers that merge what several layers give. */
export function readHostLayer<Name extends keyof HostCapabilities>(
  name: Name,
  layer: HostLayer,
): HostCapabilities[Name] | undefined {
  const { host, layers } = getHostStore()
  if (layers) return layers[layer]?.[name]
  return layer === 'app' ? host[name] : undefined
}

export const subscribeHost = (listener: () => void): (() => void) => listen(getHostStore().listeners, listener)

export const hostStoreVersion = (): number => getHostStore().version

export function useHostCapability<Name extends keyof HostCapabilities>(name: Name): HostCapabilities[Name] | undefined {
  const read = () => readHostCapability(name)
  return useSyncExternalStore(subscribeHost, read, read)
}
