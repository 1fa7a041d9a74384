import { isEditableElement } from '@quendal/design-system/editable'
import { globalSlot } from '@quendal/kit/global-slot'
import { doubleKeyBeganAt, doublePressBeganAt } from './double-press'
import { swallowEvent } from './swallow-event'

const isBefore = (beganAt: number | undefined, time: number) => beganAt !== undefined && beganAt <= time

/** Whether a press there would submit a form that nobody has filled in yet, or answer a question that nobody has read. */
const answersAtOnce = (target: Element) =>
  isEditableElement(target) || target.closest('[role="alertdialog"], [data-run-confirm]') !== null

const state = globalSlot('quendal.design-system.outdated-presses', () => {
  const front = { changedAt: Number.NEGATIVE_INFINITY, closedAt: Number.NEGATIVE_INFINITY }
  if (typeof document === 'undefined') return front
  const ignorePress = (event: MouseEvent) => {
    // The click of a key has no count.
    if (event.type === 'click' && event.detail === 0) return
    if (isBefore(doublePressBeganAt(), front.changedAt)) swallowEvent(event)
  }
  // The mouse going down would take the keyboard from a window, or give it to what the next Enter then presses.
  for (const type of ['mousedown', 'click', 'dblclick'] as const) document.addEventListener(type, ignorePress, true)
  const ignoreKey = (event: KeyboardEvent) => {
    const { key, target } = event
    if ((key !== 'Enter' && key !== ' ') || !(target instanceof Element)) return
    // Whoever types may well choose with one Enter, and send with the next.
    const opensAgain = !isEditableElement(target) && isBefore(doubleKeyBeganAt(), front.closedAt)
    if (opensAgain || (answersAtOnce(target) && isBefore(doubleKeyBeganAt(), front.changedAt))) swallowEvent(event)
  }
  document.addEventListener('keydown', ignoreKey, true)
  return front
})

/**
 * Says that something has opened or closed under the pointer. The second half of a double press that began before was
 * meant for what was there then, and from now on does nothing.
 */
export function outdatePresses(): void {
  state.changedAt = performance.now()
}

/**
 * Says that a layer with the keyboard has closed, and that its opener gets it back. The second half of a key that was pressed
 * twice would open the layer anew, each time.
 */
export function outdateKeys(): void {
  state.closedAt = performance.now()
}
