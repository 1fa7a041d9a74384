import { isDrawn } from '@quendal/design-system/focus/focus-moves'
import { POPPER_WRAPPER } from '@quendal/design-system/layers/outside-presses'

const LAYERS = `[role="dialog"], [role="alertdialog"], [role="menu"], ${POPPER_WRAPPER}`

/** Whether a dialog, a menu or a panel is open that the element isn't part of. */
export const isUnderLayer = (element: Element): boolean =>
  [...element.ownerDocument.querySelectorAll(LAYERS)].some((layer) => !layer.contains(element) && isDrawn(layer))
