// The rules behind these classes stand in `layers.css`.
export { MOTION_SPIN } from '../press/busy-glyph'

/**
 * A class renamed here but not in the stylesheet loses its rules, and no type check tells.
 */
export const MOTION_OVERLAY = 'orvek-motion-overlay'
export const MOTION_DIALOG = 'orvek-motion-dialog'
export const CENTERED_DIALOG = 'orvek-dialog-centered'
export const POPPER_OFFSET = 'orvek-popper-offset'
export const MOTION_BOTTOM_SHEET = 'orvek-motion-bottom-sheet'
export const MOTION_POPPER = 'orvek-motion-popper'
export const MOTION_POPPER_STILL = 'orvek-motion-popper-still'
/** Fades in without sliding. */
export const MOTION_POPPER_AT_REST = `${MOTION_POPPER} ${MOTION_POPPER_STILL}`
export const MOTION_SHEET = {
  top: 'orvek-motion-sheet-top',
  bottom: 'orvek-motion-sheet-bottom',
  left: 'orvek-motion-sheet-left',
  right: 'orvek-motion-sheet-right',
  center: 'orvek-motion-sheet-center',
} as const
export const MOTION_PULSE = 'orvek-pulse'
export const MOTION_SHIMMER = 'orvek-shimmer'
export const MOTION_HINT_BEACON = 'orvek-motion-hint-beacon'
export const MOTION_FLOATING_BAR = 'orvek-motion-floating-bar'
export const MOTION_COPIED_CHECK = 'orvek-motion-copied-check'

/**
 * A whole `var()` expression, to be used as a style's value. It is not the bare property name that
 * `setProperty` would need.
 */
export const PANEL_MOTION_DURATION_VAR = 'var(--orvek-motion-duration-panel)'
export const PANEL_MOTION_EASE_VAR = 'var(--orvek-motion-ease-panel)'
/**
 * Tailwind finds classes by scanning the source text, so both variable names stand here in full. A
 * string put together from the constants above would get no rules.
 */
export const PANEL_MOTION_CLASS =
  'duration-(--orvek-motion-duration-panel) ease-(--orvek-motion-ease-panel) motion-reduce:transition-none'
