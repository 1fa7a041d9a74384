import { globalSlot } from '@quendal/kit/global-slot'
import { fieldOf } from '@quendal/kit/unknown-value'

export const FLOATING_LAYER_ATTR = 'data-orvek-floating-layer'
/** The stack of the page's notices, whoever draws it. */
export const NOTICES = '[data-quendal-notices]'
/** What Radix puts around positioned content. */
export const POPPER_WRAPPER = '[data-radix-popper-content-wrapper]'

export const isInsideNotices = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest(NOTICES) !== null

export function isInsideFloatingLayer(target: EventTarget | null | undefined): boolean {
  if (typeof Element === 'undefined' || !(target instanceof Element)) return false
  if (target.closest(`[${FLOATING_LAYER_ATTR}], ${NOTICES}`)) return true
  return Boolean(target.closest(POPPER_WRAPPER) && target.ownerDocument.querySelector(`[${FLOATING_LAYER_ATTR}]`))
}

// Radix judges a press only when its click arrives. A notice that was pressed away has left the page by then.
const presses = globalSlot('quendal.design-system.presses-in-layers', () => {
  const inside = { floatingLayers: new WeakSet<object>(), notices: new WeakSet<object>() }
  if (typeof document === 'undefined') return inside
  const note = (press: PointerEvent) => {
    if (isInsideFloatingLayer(press.target)) inside.floatingLayers.add(press)
    if (isInsideNotices(press.target)) inside.notices.add(press)
  }
  document.addEventListener('pointerdown', note, true)
  return inside
})

function keepInside<Outside extends Event>(
  isInside: (target: EventTarget | null) => boolean,
  known: WeakSet<object>,
  handler: ((event: Outside) => void) | undefined,
) {
  return (event: Outside): void => {
    handler?.(event)
    const press = fieldOf(fieldOf(event, 'detail'), 'originalEvent')
    if (isInside(event.target) || (press instanceof Event && known.has(press))) event.preventDefault()
  }
}

/** Wraps an overlay's `onInteractOutside`, so that a press in a floating layer or on a notice does not close it. */
export const keepFloatingLayersInside = <Outside extends Event>(handler?: (event: Outside) => void) =>
  keepInside(isInsideFloatingLayer, presses.floatingLayers, handler)

/** The same for notices alone: they lie above everything, and belong to none of it. */
export const keepNoticesInside = <Outside extends Event>(handler?: (event: Outside) => void) =>
  keepInside(isInsideNotices, presses.notices, handler)
