import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { POPPER_WRAPPER } from '@quendal/design-system/layers/outside-presses'
import { MENU_PANEL } from '@quendal/design-system/menu-parts/menu-panel'
import { swallowEvent } from '@quendal/kit/swallow-event'
import { isComposingKey, isTypingKey } from './keys'

type TextField = HTMLInputElement | HTMLTextAreaElement

const FLOATING_SURFACES = `${POPPER_WRAPPER}, [role="dialog"], ${MENU_PANEL}, [data-composer-panel]`
const TEXT_FIELDS = 'input:is(:not([type]), [type="text"], [type="search"], [type="url"]), textarea'

/** A select or a button has letters of its own; on these nobody else waits for one. */
const HANDS_LETTERS_ON = `${MENU_PANEL}, [role^="menuitem"]`

const surfaceOf = (element: Element | null | undefined) => element?.closest(FLOATING_SURFACES) ?? undefined

export function firstTextField(root: Element | null | undefined): TextField | undefined {
  return [...(root?.querySelectorAll<TextField>(TEXT_FIELDS) ?? [])].find(
    (field) => !field.disabled && !field.readOnly && !field.closest('[data-no-open-focus]'),
  )
}

export function insertTypedText(field: Element, text: string): void {
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return
  const start = field.selectionStart ?? field.value.length
  const end = Math.max(start, field.selectionEnd ?? start)
  const value = field.value.slice(0, start) + text + field.value.slice(end)
  if (field.maxLength >= 0 && value.length > field.maxLength) return
  // Past the element's own setter, through which React would take the value for one it has set itself.
  Reflect.set(Object.getPrototypeOf(field), 'value', value, field)
  // Some types of input have no selection, and throw when given one.
  if (field.selectionStart !== null) field.setSelectionRange(start + text.length, start + text.length)
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Sends what is typed on a menu's rows to a field, until the answered function is called. */
export function typeToField<Field extends HTMLElement>(
  findField: () => Field | null | undefined,
  type: (character: string, field: Field) => void,
): () => void {
  if (typeof window === 'undefined') return () => {}
  const openedFrom = surfaceOf(document.activeElement)

  function redirect(event: KeyboardEvent) {
    const composes = isComposingKey(event)
    if (event.defaultPrevented || event.isComposing || !(composes || isTypingKey(event))) return
    const field = findField()
    const focused = focusedElement()
    if (!field?.isConnected || field.closest('[hidden], [inert]')) return
    if (focused && !focused.matches(HANDS_LETTERS_ON)) return

    const [fieldSurface, focusSurface] = [surfaceOf(field), surfaceOf(focused)]
    if (focusSurface && focusSurface !== fieldSurface && focusSurface !== openedFrom) return
    if (!composes) {
      swallowEvent(event)
      type(event.key, field)
    }
    focusInPlace(field)
  }
  window.addEventListener('keydown', redirect, true)
  return () => window.removeEventListener('keydown', redirect, true)
}

/** `typeToField` into the first text field inside the root. */
export const typeToFirstField = (root: Element | null): (() => void) =>
  typeToField(
    () => firstTextField(root),
    (character, field) => insertTypedText(field, character),
  )
