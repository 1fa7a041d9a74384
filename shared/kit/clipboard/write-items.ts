/**
 * Tells whether the browser can write typed clipboard items, and wraps a text as a plain part for
 * one.
 */
export const canWriteItems = (): boolean =>
  typeof ClipboardItem === 'function' && typeof navigator.clipboard?.write === 'function'

export const textPart = (text: string) => new Blob([text], { type: 'text/plain' })
