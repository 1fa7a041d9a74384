import { globalSlot } from '../../values/global-slot'

/** The engine says so, too, when something has scrolled below the pointer. */
const hasMoved = ({ movementX, movementY, isTrusted }: PointerEvent) => movementX !== 0 || movementY !== 0 || !isTrusted

const pointer = globalSlot('quendal.kit.still-pointer', () => {
  const state = { isStill: false }
  if (typeof window === 'undefined') return state
  const listen = { capture: true, passive: true }
  const rest = () => {
    state.isStill = true
  }
  const leaveRest = () => {
    state.isStill = false
  }
  window.addEventListener('keydown', rest, listen)
  window.addEventListener('pointermove', (event) => hasMoved(event) && leaveRest(), listen)
  for (const type of ['pointerdown', 'wheel']) window.addEventListener(type, leaveRest, listen)
  return state
})

/**
 * Whether the pointer has lain still since the last key. Where a key scrolls a list, the highlight would else jump to the row
 * that comes below the pointer, and the next Enter would choose that one.
 */
export const isPointerStill = (): boolean => pointer.isStill
