/** Gives the field the keyboard, behind what stands in it: the next letter adds to the one that opened the editor. */
export function focusAtEnd(field: HTMLInputElement | null | undefined): void {
  if (!field) return
  field.focus({ preventScroll: true })
  field.setSelectionRange(field.value.length, field.value.length)
}
