/*
 * Tells whether typed clipboard items can be written, and makes their text parts.
 */
import { withoutUnseenText } from '../../texts/unseen-text'

export const canWriteItems = (): boolean =>
  typeof ClipboardItem === 'function' && typeof navigator.clipboard?.write === 'function'

/**
 * Strips the text here because these parts go to `write` and never pass through
 * writeTextToClipboard.
 */
export const textPart = (text: string, type: 'text/plain' | 'text/html' = 'text/plain') =>
  new Blob([withoutUnseenText(text)], { type })
