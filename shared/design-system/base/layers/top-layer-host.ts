import { topLayerHostSlot } from '@quendal/kit/top-layer-host'

const host = () => topLayerHostSlot<HTMLElement>()

/** Says which element the page shows in the browser's top layer. Overlays open inside it, or they would lie behind. */
export function announceTopLayerHost(element: HTMLElement | null | undefined): void {
  if (host().box === (element ?? null)) return
  host().box = element ?? null
  for (const listener of host().listeners) listener()
}

export const getTopLayerHost = (): HTMLElement | null => host().box

export function subscribeTopLayerHost(listener: () => void): () => void {
  host().listeners.add(listener)
  return () => void host().listeners.delete(listener)
}
