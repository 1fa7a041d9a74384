import { isEditableElement } from '@quendal/design-system/editable'
import { globalSlot } from '@quendal/kit/global-slot'

/** Whether the key presses a control. Anywhere else a held space scrolls the page, and a held Enter makes new lines. */
const presses = ({ key, target }: KeyboardEvent) =>
  key === 'Enter' ? !isEditableElement(target as Element) : key === ' ' && target instanceof HTMLButtonElement

// The engine presses a button for every repeat of a held key: it would open and close by turns, go on to whichever
// button gets the keyboard next, and do for several rows what was meant for one.
globalSlot('quendal.design-system.held-keys', () => {
  if (typeof window === 'undefined') return null
  const pressOnce = (event: KeyboardEvent) => {
    if (event.repeat && presses(event)) event.preventDefault()
  }
  window.addEventListener('keydown', pressOnce, true)
  return pressOnce
})
