import { type CopyOptions, copyTextToClipboard } from './text'
import { canWriteItems, textPart } from './write-items'

interface RichCopy {
  /** The plain twin, for places that take no formatting. */
  readonly text: string
  readonly html: string | Promise<string>
}

export interface RichCopyOptions extends CopyOptions {
  /** Told why, when only the plain text reached the clipboard. */
  readonly onDegraded?: (reason: string) => void
}

/** Copies a formatted text, or the plain one alone where that is refused. */
export async function copyRichToClipboard({ text, html }: RichCopy, options: RichCopyOptions = {}): Promise<boolean> {
  const { notify, successMessage } = options
  if (!canWriteItems()) return copyPlainInstead(text, options, 'this browser cannot copy formatted content')
  try {
    // The write begins before the HTML is there: after a wait the browser would no longer see the person's press.
    const formatted = Promise.resolve(html).then((markup) => textPart(markup, 'text/html'))
    formatted.catch(() => {})
    await navigator.clipboard.write([new ClipboardItem({ 'text/html': formatted, 'text/plain': textPart(text) })])
  } catch (error) {
    console.warn('Rich clipboard write refused', error)
    return copyPlainInstead(text, options, 'this browser refused the formatted copy')
  }
  if (successMessage) notify?.(successMessage, 'success')
  return true
}

/** Copies the plain text, and tells the reason why nothing more went. */
export async function copyPlainInstead(text: string, options: RichCopyOptions, reason: string): Promise<boolean> {
  const copied = await copyTextToClipboard(text, options)
  if (copied) options.onDegraded?.(reason)
  return copied
}
