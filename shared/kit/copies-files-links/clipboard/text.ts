import { withoutUnseenText } from '../../texts/unseen-text'
import { asError } from './as-error'

export type CopyNotify = (message: string, level: 'success' | 'error') => void

export interface CopyOptions {
  readonly notify?: CopyNotify
  /** Without it a success is silent. */
  readonly successMessage?: string
  readonly failureMessage?: string
}

export interface CopyTextOptions extends CopyOptions {
  /** Copies through this document, for a press that happened in another window than the script's. */
  readonly viaDocument?: Document
}

const FAILURE = 'Failed to copy text'

/** Answers whether the text reached the clipboard. */
export async function copyTextToClipboard(text: string, options: CopyTextOptions = {}): Promise<boolean> {
  const { notify, successMessage, failureMessage = FAILURE, viaDocument } = options
  const failure = await writeTextToClipboard(text, viaDocument)
  if (failure) {
    console.error(FAILURE, failure)
    notify?.(failureMessage, 'error')
    return false
  }
  if (successMessage) notify?.(successMessage, 'success')
  return true
}

/** Answers why the text could not be written; nothing when it was. */
export async function writeTextToClipboard(written: string, viaDocument?: Document): Promise<Error | undefined> {
  const text = withoutUnseenText(written)
  let refusal: unknown
  if (!viaDocument && navigator.clipboard) {
    try {
      await navigator.clipboard.writeText(text)
      return undefined
    } catch (error) {
      // The copy command may still be allowed.
      refusal = error
    }
  }
  try {
    if (copiedThrough(viaDocument ?? document, text)) return undefined
  } catch (error) {
    refusal ??= error
  }
  return asError(refusal, FAILURE)
}

function copiedThrough(page: Document, text: string): boolean {
  const focused = page.activeElement as HTMLElement | null
  // The copy menu stays open while the keyboard is here, and knows this field by its kind, `readOnly` and opacity.
  const area = page.createElement('textarea')
  area.value = text
  area.readOnly = true
  Object.assign(area.style, { position: 'fixed', top: '0', left: '0', opacity: '0', pointerEvents: 'none' })
  // A dialog or menu takes the keyboard back from anything outside it, and then nothing would be copied.
  const place = focused?.closest('dialog, [role=dialog], [role=alertdialog], [role=menu]') ?? page.body
  place.append(area)
  try {
    area.focus({ preventScroll: true })
    area.select()
    return page.execCommand('copy')
  } finally {
    focused?.focus({ preventScroll: true })
    area.remove()
  }
}
