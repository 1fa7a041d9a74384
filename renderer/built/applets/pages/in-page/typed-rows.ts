/**
 * A page may use its fields for other rows when news comes, such as a colleague's row. Whoever is typing in one goes on in the
 * field that their own row has by then, and what they have typed goes with them.
 */
export function followTypedRow(page: Document): void {
  type Field = HTMLInputElement | HTMLTextAreaElement
  const types = /^(text|search|email|url|tel|number|textarea)$/
  let place: ReturnType<typeof placeOf>
  /** What stood in the field before anything was typed there. */
  let before = ''
  let typed: string | undefined
  let isMoving = false

  /** Rows may count, sum up or tell the time, so numbers don't say which is which. */
  const wordsOf = (row: Element | null) => row?.textContent.replaceAll(/\p{Nd}+/gu, '').trim() ?? ''
  /** The fields of each row, by what only that one says. The rows are so many levels above their fields. */
  function rowsAt(levels: number): ReadonlyMap<string, readonly Field[]> {
    const rowOf = (field: Field) => {
      let row: Element | null = field
      for (let level = 0; row && level < levels; level++) row = row.parentElement
      return row
    }
    const rows = new Map<string, readonly Field[]>()
    for (const [row, fields] of Map.groupBy(page.querySelectorAll<Field>('input, textarea'), rowOf)) {
      const words = wordsOf(row)
      rows.set(words, words && !rows.has(words) ? fields : [])
    }
    return rows
  }
  function placeOf(field: Field) {
    let levels = 0
    for (let row = field.parentElement; row; row = row.parentElement) {
      levels += 1
      const [words, rows] = [wordsOf(row), rowsAt(levels)]
      const nth = rows.get(words)?.indexOf(field) ?? -1
      if (nth >= 0) return { field, row, words, rows, levels, nth }
    }
    return undefined
  }

  function follow(): void {
    // A frame without the keyboard would take it from the page around.
    if (!place || place.field !== page.activeElement || !page.hasFocus()) return
    const { field, row, words, rows, levels, nth } = place
    const wordsNow = wordsOf(row)
    if (wordsNow === words) return
    const rowsNow = rowsAt(levels)
    const heir = rowsNow.get(words)?.[nth]
    // Their own row may be gone, and another one has moved up.
    const isOthers = rows.get(wordsNow)?.length && rowsNow.get(wordsNow)?.length
    if (heir || isOthers) goOnIn(heir, field)
    else place = placeOf(field)
  }
  function goOnIn(heir: Field | undefined, field: Field): void {
    const { value, selectionStart, selectionEnd } = field
    const isTyped = value === typed
    isMoving = true
    if (isTyped) field.value = before
    field.blur()
    heir?.focus({ preventScroll: true })
    isMoving = false
    if (heir && isTyped) {
      heir.select()
      // Unlike a value that is set, the page hears of this when the field is left.
      page.execCommand('insertText', false, value)
    }
    if (selectionStart !== null) heir?.setSelectionRange(selectionStart, selectionEnd)
  }

  function begin({ target }: Event): void {
    const field = target as Field
    if (field !== page.activeElement) return
    before = field.value
    typed = undefined
    place = types.test(field.type) ? placeOf(field) : undefined
  }
  const listeners: Readonly<Record<string, (event: Event) => void>> = {
    focusin: begin,
    change: begin,
    input: ({ target }) => {
      typed = (target as Field).value
    },
    // That is all that comes when the person has been in another window.
    focus: follow,
    // A page may save what it finds in a field that is left.
    blur: (event) => isMoving && event.stopImmediatePropagation(),
    focusout: (event) => isMoving && event.stopImmediatePropagation(),
  }
  for (const [type, listener] of Object.entries(listeners)) addEventListener(type, listener, true)
  new MutationObserver(follow).observe(page, { childList: true, characterData: true, subtree: true })
}
