/** Japanese input methods write "１２", which the engine takes for no number at all. */
export function writePlainDigits(): void {
  const signs: Readonly<Record<string, string>> = { '、': '', '，': '', '。': '.', ー: '-' }
  const read = (event: InputEvent) => {
    const { target: field, data } = event
    if (!(field instanceof HTMLInputElement) || field.type !== 'number' || !data || !event.cancelable) return
    const plain = data.replace(/[、。ー！-～]/g, (sign) => signs[sign] ?? sign.normalize('NFKC'))
    if (plain === data) return
    event.preventDefault()
    document.execCommand('insertText', false, plain)
  }
  addEventListener('beforeinput', read, true)
}
