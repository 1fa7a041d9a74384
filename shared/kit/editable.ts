const NOT_TYPED_INTO = ['button', 'checkbox', 'color', 'file', 'hidden', 'image', 'radio', 'range', 'reset', 'submit']

/** Whether typing does something in the element. */
export function isEditableElement(element: Element | null | undefined): boolean {
  if (element instanceof HTMLSelectElement) return !element.disabled
  if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) {
    return !element.readOnly && !element.disabled && !NOT_TYPED_INTO.includes(element.type)
  }
  if (!(element instanceof HTMLElement)) return false
  return (
    element.isContentEditable || element.matches('[contenteditable]:not([contenteditable="false"]), [role="textbox"]')
  )
}
