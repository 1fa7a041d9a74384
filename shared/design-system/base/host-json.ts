import { globalSlot } from '@quendal/kit/global-slot'
import { type ComponentType, useSyncExternalStore } from 'react'

export interface HostJsonViewerProps {
  value?: unknown
  /** JSON that is shown instead of a value, also while it is half typed. */
  text?: string
  /** Shown in its header, also while the rest is folded away. */
  label?: string
  readOnly?: boolean
  defaultCollapsed?: boolean
  /** Such as "edit". */
  defaultView?: string
  /** In pixels; what is higher scrolls. */
  maxHeight?: number
  className?: string
  editPlaceholder?: string
  /** Reads the edited text in place of the viewer's own reader. It throws for a text that can't be taken. */
  parseEdit?(text: string): unknown
  onChange?(value: unknown, text: string): void
}

type HostJsonViewer = ComponentType<HostJsonViewerProps>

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
