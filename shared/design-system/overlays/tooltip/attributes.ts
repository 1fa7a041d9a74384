/** A text that the title layer shows like a `title`, without the browser's own tip. */
export const TITLE_TOOLTIP_ATTR = 'data-orvek-title'
/** On every trigger of a styled tooltip; the title layer keeps out of these. */
export const TOOLTIP_TRIGGER_ATTR = 'data-orvek-tooltip-trigger'
/** Titles on and inside an element that carries it stay with the browser. */
export const NATIVE_TITLE_OPT_OUT_ATTR = 'data-native-title'
export const TITLE_TOOLTIP_Z = 2147483000

export const TOOLTIP_BUBBLE = '[data-slot="tooltip-content"]'

export const nearestTrigger = (target: EventTarget | null | undefined): Element | null =>
  target instanceof Element ? target.closest(`[${TOOLTIP_TRIGGER_ATTR}]`) : null
