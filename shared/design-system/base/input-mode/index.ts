// Imports nothing of the design system or the tap targets: both stand on it.
export { expectKeyboardFocus, isKeyboardFocus } from './keyboard-focus'
export { formatTapShortcut, matchesTapShortcut, parseTapShortcut, type TapShortcut } from './shortcut-text'
export { isTouchHost, TOUCH_MOUSE_GRACE_MS } from './touch-host'
export { useTapShortcut } from './use-tap-shortcut'
