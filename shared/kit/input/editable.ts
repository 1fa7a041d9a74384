const NOT_TYPED_INTO = ['button', 'checkbox', 'color', 'file', 'hidden', 'image', 'radio', 'range', 'reset', 'submit']

/** Whether the element is for a text that somebody writes, also while that can't be changed. */
export function isTextField(element: EventTarget | null | undefined): boolean {
  if (element instanceof HTMLInputElement) return !NOT_TYPED_INTO.includes(element.type)
  if (!(element instanceof HTMLElement)) return false
  return (
    element.isContentEditable ||
    element.matches('textarea, [contenteditable]:not([contenteditable="false"]), [role="textbox"]')
  )
}

/** Whether typing does something in the element. In a list it chooses. */
export const isEditableElement = (element: EventTarget | null | undefined): boolean =>
  (isTextField(element) || element instanceof HTMLSelectElement) &&
  !(element as HTMLElement).matches(':disabled, [readonly]')
