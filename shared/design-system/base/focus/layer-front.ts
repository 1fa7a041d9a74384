export const LAYER_FRONT_EVENT = 'orvek:layer-front'

export type LayerFrontEvent = CustomEvent<{ element?: Element | null } | null>

/** Tells the other non-modal layers that this one has come to the front. */
export function announceLayerFront(element: Element | null): void {
  if (typeof document !== 'undefined')
    document.dispatchEvent(new CustomEvent(LAYER_FRONT_EVENT, { detail: { element } }))
}
