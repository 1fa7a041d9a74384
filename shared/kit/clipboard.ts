export interface CopyTextOptions {
  readonly notify?: (message: string, level: 'success' | 'error') => void
  readonly successMessage?: string
  readonly failureMessage?: string
  /** Copies through this document, for a press that happened in another window than the script's. */
  readonly viaDocument?: Document
}

const FAILURE = 'Failed to copy text'

/** Answers whether the text reached the clipboard. */
export async function copyTextToClipboard(text: string, options: CopyTextOptions = {}): Promise<boolean> {
  const { notify, successMessage, failureMessage = FAILURE, viaDocument } = options
  try {
    if (viaDocument || !(await copiedByPlatform(text))) copyThrough(viaDocument ?? document, text)
  } catch (error) {
    console.error(FAILURE, error)
    notify?.(failureMessage, 'error')
    return false
  }
  if (successMessage) notify?.(successMessage, 'success')
  return true
}

async function copiedByPlatform(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    // Missing or refused; the copy command may still be allowed.
    return false
  }
}

function copyThrough(page: Document, text: string): void {
  const focused = page.activeElement as HTMLElement | null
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
    if (!page.execCommand('copy')) throw new Error('The copy command was refused.')
  } finally {
    focused?.focus({ preventScroll: true })
    area.remove()
  }
}
