import { globalSlot } from '../global-slot'
import { OUTDATED_PLACE_EVENT } from './moved-places'

/** Time enough to see where it is now, and to press it there. */
const STILL_MS = 1000

const misses = globalSlot('quendal.kit.misses', () => {
  const state = { lastAt: Number.NEGATIVE_INFINITY, waiting: [] as (() => void)[] }
  if (typeof window === 'undefined') return state
  const note = () => {
    state.lastAt = performance.now()
  }
  window.addEventListener(OUTDATED_PLACE_EVENT, note, true)
  return state
})

function goOn(): void {
  const left = misses.lastAt + STILL_MS - performance.now()
  if (left > 0) setTimeout(goOn, left)
  else for (const task of misses.waiting.splice(0)) task()
}

/**
 * Runs the task at once, or, where somebody has just missed what moved away under the pointer, once they have had the time to
 * press it again. For what moves the page over and over, such as an answer that grows. The tasks keep their order.
 */
export function afterMiss(task: () => void): void {
  if (misses.waiting.push(task) === 1) goOn()
}
