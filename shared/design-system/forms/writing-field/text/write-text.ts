import { difference, movedPlace } from '@quendal/design-system/difference'

export type TextElement = HTMLTextAreaElement | HTMLInputElement

/** `execCommand` enters line by line, and takes ever longer for each. */
const MOST_ENTERED = 20_000

/**
 * Changes the element's text as if it had been typed, so that the owner hears of it, and undo brings it back. Answers
 * whether the element then holds the text.
 */
export function writeText(element: TextElement, text: string): boolean {
  if (element.value === text) return true
  if (!enterText(element, text)) setText(element, text)
  return element.value === text
}

/** Only a focused element takes entries, and only what differs is entered: the caret and the rest stay as they are. */
function enterText(element: TextElement, text: string): boolean {
  const page = element.ownerDocument
  if (page.activeElement !== element || element.readOnly || element.disabled) return false
  const { selectionStart, selectionEnd } = element
  // Fields for e-mail addresses and numbers have no selection.
  if (selectionStart === null || selectionEnd === null) return false
  const change = difference(element.value, text)
  if (change.inserted.length > MOST_ENTERED) return false

  element.setSelectionRange(change.start, change.end)
  const done = change.inserted ? page.execCommand('insertText', false, change.inserted) : page.execCommand('delete')
  if (!done || element.value !== text) return false
  element.setSelectionRange(movedPlace(selectionStart, change), movedPlace(selectionEnd, change))
  return true
}

function setText(element: TextElement, text: string): void {
  // React listens for changes that its own setter has not seen.
  const prototype = element instanceof HTMLTextAreaElement ? HTMLTextAreaElement.prototype : HTMLInputElement.prototype
  Object.getOwnPropertyDescriptor(prototype, 'value')?.set?.call(element, text)
  element.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Puts the text in the place of the selection, and the caret behind it. */
export function insertAtCaret(element: TextElement, inserted: string): boolean {
  const { value, selectionStart, selectionEnd } = element
  const start = selectionStart ?? value.length
  const done = writeText(element, value.slice(0, start) + inserted + value.slice(selectionEnd ?? start))
  if (done && selectionStart !== null) element.setSelectionRange(start + inserted.length, start + inserted.length)
  return done
}
