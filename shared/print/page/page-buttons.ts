/** What a button of a print page does by its inline handler; nothing for any other handler. */
export function pageAction(button: Element): 'close' | 'print' | undefined {
  const handler = button.getAttribute('onclick')?.replaceAll(/[\s;]+/g, '')
  if (handler === 'window.close()') return 'close'
  return handler === 'window.print()' ? 'print' : undefined
}

/** Marks a hint that only a print window needs, since the print view sees to it by itself. */
export const WINDOW_ONLY_ATTRIBUTE = 'data-print-window-only'
