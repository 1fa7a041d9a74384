import { globalSlot } from '../../values/global-slot'
import { isEditableElement } from '../editable'
import { swallowEvent } from '../swallow-event'

const sendsForm = (target: EventTarget | undefined) => target instanceof HTMLInputElement && target.form !== null

/** Whether the key presses something. Anywhere else a held space scrolls the page, and a held Enter makes new lines or searches on. */
const presses = (key: string, target: EventTarget | undefined) =>
  key === 'Enter' ? !isEditableElement(target) || sendsForm(target) : key === ' ' && target instanceof HTMLButtonElement

const takesLines = (target: EventTarget | undefined) =>
  isEditableElement(target) && !(target instanceof HTMLInputElement)

// The engine presses a button for every repeat of a held key: it would open and close by turns, go on to whichever
// button gets the keyboard next, and do for several rows what was meant for one.
globalSlot('quendal.design-system.held-keys', () => {
  if (typeof window === 'undefined') return null
  let beganOn: EventTarget | undefined
  const pressOnce = (event: KeyboardEvent) => {
    const { key, repeat } = event
    // A component's field is within it.
    const [target] = event.composedPath()
    const isPressKey = key === 'Enter' || key === ' '
    if (!repeat) beganOn = target
    // In a list that the key has opened, it would choose the first row.
    else if (isPressKey && target !== beganOn && !takesLines(target)) swallowEvent(event)
    else if (presses(key, target)) event.preventDefault()
  }
  window.addEventListener('keydown', pressOnce, true)
  return pressOnce
})
