import { afterRelease } from '../after-release'
import { globalSlot } from '../global-slot'
import { latestPointerPress } from './double-press'
import { DOUBLE_PRESS_MS } from './times'

const pointer = globalSlot('quendal.kit.pointer-in-use', () => {
  const state = { isDown: false }
  if (typeof window === 'undefined') return state
  const follow = ({ buttons }: PointerEvent) => {
    state.isDown = buttons > 0
  }
  // A button that was let go outside of the window shows in the next move.
  for (const type of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'] as const) {
    window.addEventListener(type, follow, { capture: true, passive: true })
  }
  return state
})

/**
 * Runs the task at once, or, while somebody presses, as soon as they have let go and no second half of a double press can follow.
 * For what a press moves although it is made on something else: that would lie under the pointer before the press is over.
 */
export function afterPress(task: () => void): void {
  const again = () => afterPress(task)
  const pressedAt = latestPointerPress()?.at ?? Number.NEGATIVE_INFINITY
  const left = pressedAt + DOUBLE_PRESS_MS - performance.now()
  if (pointer.isDown) afterRelease(again)
  else if (left > 0) setTimeout(again, left)
  else task()
}
