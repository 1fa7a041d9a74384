// What an input method does to a field. No driver can compose.
import type { Locator } from 'vitest/browser'

/** Writes each text in turn over the whole field, as it grows under the person's keys. */
export function compose(field: Locator, texts: readonly string[], composed = texts.at(-1) ?? ''): void {
  const element = field.element() as HTMLInputElement
  const write = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set
  if (element.value) {
    // The engine deletes what is selected before it says that a composition begins.
    write?.call(element, '')
    element.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'deleteByComposition' }))
  }
  element.dispatchEvent(new CompositionEvent('compositionstart', { bubbles: true }))
  for (const data of texts) {
    write?.call(element, data)
    element.dispatchEvent(new InputEvent('input', { bubbles: true, data, isComposing: true }))
  }
  element.dispatchEvent(new CompositionEvent('compositionend', { bubbles: true, data: composed }))
}
