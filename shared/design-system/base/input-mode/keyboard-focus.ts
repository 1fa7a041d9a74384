import { globalSlot } from '@quendal/kit/global-slot'

const KEYBOARD_FOCUS_WINDOW_MS = 500

// Started with the module: by the time a focus asks, the key that caused it has passed.
const intent = globalSlot('quendal.tap-target.keyboard-focus', () => {
  const state = { keyAt: Number.NEGATIVE_INFINITY }
  if (typeof window !== 'undefined') {
    window.addEventListener('keydown', () => (state.keyAt = performance.now()), true)
    window.addEventListener('pointerdown', () => (state.keyAt = Number.NEGATIVE_INFINITY), true)
  }
  return state
})

/** Whether the focus that is arriving now was moved by a key. */
export const isKeyboardFocus = (): boolean => performance.now() - intent.keyAt < KEYBOARD_FOCUS_WINDOW_MS

/** Whether the person's last press was that of a key, however long ago. */
export const wasKeyPressedLast = (): boolean => intent.keyAt !== Number.NEGATIVE_INFINITY

/** Makes the focus that the caller is about to move count as the keyboard's. */
export function expectKeyboardFocus(): void {
  intent.keyAt = performance.now()
}
