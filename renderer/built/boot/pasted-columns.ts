const BETWEEN_CELLS = /\s*[\t\r\n]+\s*/

/**
 * Cells of a spreadsheet stay apart when they are pasted or dragged into the field of one number, which then refuses them. The
 * engine would put blanks between them, and "100" above "200" would be a hundred thousand and two hundred.
 */
export function keepPastedNumbersApart(): () => void {
  const hearInput = (event: InputEvent) => {
    const { target, data, inputType, defaultPrevented } = event
    if (defaultPrevented || !(target instanceof HTMLInputElement)) return
    if (inputType !== 'insertFromPaste' && inputType !== 'insertFromDrop') return
    if (target.inputMode !== 'decimal' && target.inputMode !== 'numeric') return
    const cells = data?.trim().split(BETWEEN_CELLS) ?? []
    if (cells.length < 2) return
    event.preventDefault()
    document.execCommand('insertText', false, cells.join('; '))
  }
  document.addEventListener('beforeinput', hearInput)
  return () => document.removeEventListener('beforeinput', hearInput)
}
