import { globalSlot } from '@quendal/kit/global-slot'
import { type ComponentType, useSyncExternalStore } from 'react'

export type HostJsonViewer = ComponentType<{ value: unknown; maxHeight?: number }>

const host = globalSlot('quendal.design-system.host-json', () => ({
  viewer: undefined as HostJsonViewer | undefined,
  listeners: new Set<() => void>(),
}))

/** Sets the component through which the page shows JSON. */
export function registerHostJson(viewer: HostJsonViewer | undefined): void {
  host.viewer = viewer
  for (const listener of host.listeners) listener()
}

function subscribe(listener: () => void): () => void {
  host.listeners.add(listener)
  return () => void host.listeners.delete(listener)
}

export const useHostJson = (): HostJsonViewer | undefined =>
  useSyncExternalStore(
    subscribe,
    () => host.viewer,
    () => undefined,
  )
