const BETWEEN_CELLS = /\s*[\t\r\n]+\s*/

/**
 * Cells of a spreadsheet stay apart when they are pasted into the field of one number, which then refuses them. The engine
 * would put blanks between them, and "100" above "200" would be a hundred thousand and two hundred.
 */
export function keepPastedNumbersApart(): () => void {
  const hearPaste = (event: ClipboardEvent) => {
    const { target, clipboardData, defaultPrevented } = event
    if (defaultPrevented || !(target instanceof HTMLInputElement)) return
    if (target.inputMode !== 'decimal' && target.inputMode !== 'numeric') return
    const cells = clipboardData?.getData('text/plain').trim().split(BETWEEN_CELLS) ?? []
    if (cells.length < 2) return
    event.preventDefault()
    document.execCommand('insertText', false, cells.join('; '))
  }
  document.addEventListener('paste', hearPaste)
  return () => document.removeEventListener('paste', hearPaste)
}
