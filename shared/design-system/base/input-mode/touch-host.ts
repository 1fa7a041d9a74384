import { globalSlot } from '@quendal/kit/global-slot'

/** Engines follow a touch with mouse events of their own making. */
export const TOUCH_MOUSE_GRACE_MS = 1500

const TOUCH_QUERIES = ['(hover: none)', '(pointer: coarse)', '(any-hover: none)']

// Started with the module, so that the touch which leads to the first question is seen too.
const touch = globalSlot('quendal.tap-target.touch-state', () => {
  const state = { seen: false, at: Number.NEGATIVE_INFINITY }
  if (typeof window === 'undefined') return state

  const touched = () => Object.assign(state, { seen: true, at: Date.now() })
  const moved = ({ pointerType }: PointerEvent) => {
    if ((pointerType === 'mouse' || pointerType === 'pen') && Date.now() - state.at > TOUCH_MOUSE_GRACE_MS) {
      state.seen = false
    }
  }
  const options = { capture: true, passive: true }
  window.addEventListener('touchstart', touched, options)
  window.addEventListener('pointerdown', ({ pointerType }) => pointerType === 'touch' && touched(), options)
  window.addEventListener('pointermove', moved, options)
  window.addEventListener('pointerover', moved, options)
  return state
})

/** Whether the page is used by touch, where nothing hovers. */
export function isTouchHost(): boolean {
  if (typeof window === 'undefined') return false
  return touch.seen || TOUCH_QUERIES.some((query) => window.matchMedia?.(query).matches)
}
