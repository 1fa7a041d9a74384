/** They ask for what a page may only do after a press: to print, and to save a file. */
const SHORTCUTS = ['p', 's']

/**
 * Whether the keyboard is in a text. The engine also knows it of a field in a closed shadow tree, and the prototype is
 * out of the reach of an `<img name="queryCommandEnabled">`.
 */
const isTyping = (): boolean => Document.prototype.queryCommandEnabled.call(document, 'insertText')

function isPressingKey({ key, ctrlKey, metaKey, repeat }: KeyboardEvent): boolean {
  if (repeat) return false
  if (ctrlKey || metaKey) return SHORTCUTS.includes(key.toLowerCase())
  return (key === 'Enter' || key === ' ') && !isTyping()
}

/**
 * Whether the event says that a key has pressed something. A space or Enter presses a button, a link or a row of the
 * page's own menu, but in a text it is only typed.
 */
export function isPressByKey(event: Event): boolean {
  if (!event.isTrusted) return false
  if (event instanceof KeyboardEvent) return isPressingKey(event)
  // The list of a select lies outside the page.
  if (event.type === 'change') return event.target instanceof HTMLSelectElement
  // Enter in a field also presses the button that sends its form. A pointer's clicks are counted.
  return event instanceof MouseEvent && event.detail === 0
}
