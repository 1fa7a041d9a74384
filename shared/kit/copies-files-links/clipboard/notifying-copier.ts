/*
 * Wraps copyTextToClipboard so that a failure is not told until it is clear whether the text can
 * be offered by hand. A success goes straight to `notify`; an error message is held back and told
 * only when openManualCopyFallback answers false.
 */
import { type ManualCopyWords, openManualCopyFallback } from './manual-fallback'
import { type CopyNotify, type CopyTextOptions, copyTextToClipboard } from './text'

export interface NotifyingCopyOptions extends Omit<CopyTextOptions, 'notify' | 'successMessage'>, ManualCopyWords {}

type NotifyingCopier = (text: string, successMessage?: string, options?: NotifyingCopyOptions) => Promise<boolean>

/** A copy that tells how it went. A refused one offers the text for copying by hand instead of a bare failure. */
export function createNotifyingCopier(notify: CopyNotify): NotifyingCopier {
  return async (text, successMessage, { manualTitle, manualDescription, ...options } = {}) => {
    let failure: string | undefined
    const copied = await copyTextToClipboard(text, {
      ...options,
      ...(successMessage !== undefined && { successMessage }),
      notify(message, level) {
        if (level === 'error') failure = message
        else notify(message, level)
      },
    })
    // An empty text ends here without dialog or notice, as there is nothing to copy by hand.
    if (copied || failure === undefined || text === '') return copied
    // Empty words are left out, so that the dialog's defaults apply.
    const words = { ...(manualTitle && { manualTitle }), ...(manualDescription && { manualDescription }) }
    // With false for `needsHost`, the dialog is requested even when no host is registered yet.
    if (!(await openManualCopyFallback(text, words, false))) notify(failure, 'error')
    return false
  }
}
