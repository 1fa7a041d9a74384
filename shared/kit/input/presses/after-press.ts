import { globalSlot } from '../../values/global-slot'
import { afterRelease } from '../after-release'
import { latestPointerPress } from './double-press'
import { DOUBLE_PRESS_MS } from './times'

const pointer = globalSlot('quendal.kit.pointer-in-use', () => {
  const state = { isDown: false }
  if (typeof window === 'undefined') return state
  const follow = (event: Event) => {
    state.isDown = event instanceof MouseEvent && event.buttons > 0
  }
  // A button that was let go outside of the window shows in the next move. Where a menu of the system opens, nobody hears of it.
  for (const type of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel', 'change', 'keydown'] as const) {
    window.addEventListener(type, follow, { capture: true, passive: true })
  }
  return state
})

/**
 * Runs the task at once, or, while somebody presses or drags, as soon as they have let go. For what comes by itself: whoever
 * drags something means what they have pressed, and the place that they see.
 */
export function afterDrag(task: () => void): void {
  if (pointer.isDown) afterRelease(() => afterDrag(task))
  else task()
}

/**
 * Runs the task at once, or, while somebody presses, as soon as they have let go and no second half of a double press can follow.
 * For what a press moves although it is made on something else: that would lie under the pointer before the press is over.
 */
export function afterPress(task: () => void): void {
  afterDrag(() => {
    const pressedAt = latestPointerPress()?.at ?? Number.NEGATIVE_INFINITY
    const left = pressedAt + DOUBLE_PRESS_MS - performance.now()
    if (left > 0) setTimeout(() => afterPress(task), left)
    else task()
  })
}
