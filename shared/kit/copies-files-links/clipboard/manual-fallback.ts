/** The words of the dialog from which a text is copied by hand. */
export interface ManualCopyWords {
  readonly manualTitle?: string
  readonly manualDescription?: string
}

/**
 * Shows the text for copying by hand. Answers whether it was asked to; with `needsHost` only a page that can show it
 * at once is asked.
 */
export async function openManualCopyFallback(
  text: string,
  {
    manualTitle: title = 'Copy manually',
    manualDescription: description = 'This browser blocked automatic copying. Press Cmd/Ctrl+C to copy.',
  }: ManualCopyWords,
  needsHost: boolean,
): Promise<boolean> {
  try {
    // Only a refused copy needs it.
    const { hasClipboardFallbackHost, openClipboardFallback } = await import('../clipboard-fallback')
    if (needsHost && !hasClipboardFallbackHost()) return false
    void openClipboardFallback(text, { title, description })
    return true
  } catch {
    // The caller then says that the copy failed, which is what the person has to know.
    return false
  }
}
