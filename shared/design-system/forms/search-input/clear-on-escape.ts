import { globalSlot } from '@quendal/kit/global-slot'
import { isImeKey } from '@quendal/kit/keys'
import { useEffect } from 'react'

/** Marks a field that Escape empties. */
export const ESC_CLEARS_ATTR = 'data-esc-clears'

function clearField(event: KeyboardEvent): void {
  const { target: field, key } = event
  if (key !== 'Escape' || event.defaultPrevented || isImeKey(event)) return
  if (!(field instanceof HTMLInputElement) || !field.hasAttribute(ESC_CLEARS_ATTR)) return
  if (field.value === '' || field.readOnly) return
  // The key is used up, or the dialog around the field would close too.
  event.preventDefault()
  // React keeps a setter of its own on each field, and would take this for no change.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, '')
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Makes Escape empty all marked fields of the page. */
export function useClearOnEscape(): void {
  useEffect(() => {
    globalSlot('quendal.design-system.clear-on-escape', () => {
      // On the window: dialogs listen at the document, before the field itself could.
      window.addEventListener('keydown', clearField, true)
      return true
    })
  }, [])
}
