import { FLOATING_LAYER_ATTR, NOTICES, POPPER_WRAPPER } from './outside-presses'

const LAYERS = `[role="dialog"], [role="alertdialog"], ${POPPER_WRAPPER}, [${FLOATING_LAYER_ATTR}], ${NOTICES}, [data-radix-focus-guard]`

/** The overlay that holds the element; the page's body when none does. */
export const layerAround = (element: Element): Element => element.closest(LAYERS) ?? element.ownerDocument.body
