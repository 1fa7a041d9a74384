import { isEditableElement } from '@quendal/kit/editable'

/**
 * A ref for a list whose rows are found by their names. The engine takes a blank in a name for a page down, and scrolls the row
 * out of view.
 */
export function keepTypedRowInView(list: HTMLElement | null): (() => void) | undefined {
  if (!list) return undefined
  const onKeyPress = (event: KeyboardEvent) => {
    if (event.key === ' ' && !isEditableElement(event.target)) event.preventDefault()
  }
  list.addEventListener('keypress', onKeyPress)
  return () => list.removeEventListener('keypress', onKeyPress)
}
