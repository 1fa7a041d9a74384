import type { wordsBefore } from '@quendal/kit/words-before'
import type { keepTypedFields } from './kept-fields'

/**
 * A page may use its fields for other rows when news comes, such as a colleague's row, and most pages draw all fields anew. Whoever
 * is typing in one goes on in the field that their own row has by then, and what they have typed goes with them.
 */
export function followTypedRow(
  page: Document,
  saidAhead: typeof wordsBefore,
  namesRow: (text: string) => boolean,
  { heirOf, handOn, isTyped, namesBeside }: ReturnType<typeof keepTypedFields>,
): void {
  type Field = HTMLInputElement | HTMLTextAreaElement
  const allFields = 'input, select, textarea'
  const types = /^(text|search|email|url|tel|number|textarea)$/
  type Place = NonNullable<ReturnType<typeof placeAt>>
  let places: readonly Place[] = []
  let current: Field | undefined
  /** What stood in the field before anything was typed there. */
  let before = ''
  let typed: string | undefined
  /** The same as it stands there: a number has no value for the point in "48.", and none at all for "-". */
  let seen = ''
  /** What the page says before the field. */
  let said = ''
  let beside = ''
  let isMoving = false

  function rowOf(field: Field, levels: number): Element | null {
    let row: Element | null = field
    for (let level = 0; row && level < levels; level++) row = row.parentElement
    return row
  }
  /** Rows may count, sum up or tell the time, so numbers don't say which is which, unless the rows have nothing else. */
  function wordsOf(row: Element | null, isNumbered: boolean): string {
    const text = row?.textContent ?? ''
    return (isNumbered ? text : text.replaceAll(/\p{Nd}+/gu, '')).trim()
  }
  /** The fields of each row, by what only that one says. The rows are so many levels above their fields. */
  function rowsAt(levels: number, isNumbered: boolean): ReadonlyMap<string, readonly Field[]> {
    const rows = new Map<string, readonly Field[]>()
    const all = page.querySelectorAll<Field>(allFields)
    for (const [row, fields] of Map.groupBy(all, (field) => rowOf(field, levels))) {
      const words = wordsOf(row, isNumbered)
      if (words) rows.set(words, rows.has(words) ? [] : fields)
    }
    return rows
  }
  function placeAt(field: Field, levels: number, isNumbered: boolean) {
    const row = rowOf(field, levels)
    const [words, rows] = [wordsOf(row, isNumbered), rowsAt(levels, isNumbered)]
    const fields = rows.get(words) ?? []
    const nth = fields.indexOf(field)
    return nth < 0 ? undefined : { field, row, text: row?.textContent, words, rows, levels, isNumbered, fields, nth }
  }
  function placesOf(field: Field): readonly Place[] {
    for (let levels = 1; rowOf(field, levels); levels++) {
      const place = placeAt(field, levels, false)
      if (!place) continue
      // Rows that differ only in numbers have words of their own only together.
      for (let below = levels - 1; below > 0; below--) {
        const numbered = placeAt(field, below, true)
        if (numbered && numbered.fields.length < place.fields.length) return [place, numbered]
      }
      return [place]
    }
    return []
  }

  /** Whether another row has come to the field, and where its own is now. */
  function moveFrom(place: Place): { readonly heir?: Field } | undefined {
    const { row, text, words, rows, levels, isNumbered, nth } = place
    const wordsNow = wordsOf(row, isNumbered)
    if (wordsNow === words) {
      // The new row may differ from theirs in numbers alone, as the next order of a customer does.
      const heir = rowsAt(levels, true).get(text?.trim() ?? '')?.[nth]
      return heir && { heir }
    }
    const rowsNow = rowsAt(levels, isNumbered)
    const [before, now] = [new Set(rows.keys()), new Set(rowsNow.keys())]
    // Where numbers change, they only count. Rows that come or go leave the others as they are.
    if (isNumbered && !before.isSubsetOf(now) && !now.isSubsetOf(before)) return undefined
    const heir = rowsNow.get(words)?.[nth]
    // Their own row may be gone, and another one has moved up.
    const isOthers = rows.get(wordsNow)?.length && rowsNow.get(wordsNow)?.length
    return heir ? { heir } : isOthers ? {} : undefined
  }
  /** The field that was drawn in the place of theirs. A card may be that of the next customer by now, with the same labels. */
  function drawnAnew({ field, text, words, levels, isNumbered, fields, nth }: Place): Field | undefined {
    const now = rowsAt(levels, true).get(text?.trim() ?? '') ?? rowsAt(levels, isNumbered).get(words)
    const heir = now?.length === fields.length ? now[nth] : undefined
    // What a search finds is no longer what stood around it.
    const named = page.getElementById(field.id) as Field | null
    return [heir, named].find(
      (one) =>
        one?.type === field.type &&
        namesBeside(one) === beside &&
        ((one === heir && namesRow(text ?? '')) || saidAhead(one) === said),
    ) as Field | undefined
  }
  function follow(): void {
    // A frame without the keyboard would take it from the page around.
    if (!page.hasFocus()) return
    if (current?.isConnected === false && page.activeElement === page.body) {
      const heir = (heirOf(current) as Field | undefined) ?? places.toReversed().values().map(drawnAnew).find(Boolean)
      if (heir) goOnIn(heir, current)
      return
    }
    const [place] = places
    if (!place || place.field !== page.activeElement) return
    said = saidAhead(place.field)
    if (!types.test(place.field.type)) return
    if (place.row?.textContent === place.text) return
    const [move] = places.flatMap((one) => moveFrom(one) ?? [])
    if (move) goOnIn(move.heir, place.field)
    else places = placesOf(place.field)
  }
  const keepQuiet = (event: Event) => event.stopImmediatePropagation()
  function goOnIn(heir: Field | undefined, field: Field): void {
    const { value, selectionStart, selectionEnd } = field
    const isUnsent = value === typed && types.test(field.type) && (isTyped(field) || heir?.value === value)
    const text = seen
    isMoving = true
    if (isUnsent) field.value = before
    field.blur()
    heir?.focus({ preventScroll: true })
    isMoving = false
    if (heir && isUnsent) {
      // The page knows what was typed in a field that it draws anew, and may do so at each word that it hears of.
      if (!field.isConnected) page.addEventListener('input', keepQuiet, true)
      heir.select()
      // Unlike a value that is set, the page hears of this when the field is left.
      page.execCommand('insertText', false, text)
      page.removeEventListener('input', keepQuiet, true)
      seen = text
      handOn(field, heir)
    }
    if (typeof selectionStart === 'number') heir?.setSelectionRange(selectionStart, selectionEnd)
  }

  function begin({ target }: Event): void {
    const field = target as Field
    if (field !== page.activeElement) return
    before = field.value
    seen = before
    typed = undefined
    said = saidAhead(field)
    beside = namesBeside(field)
    current = field.matches(allFields) ? field : undefined
    places = current ? placesOf(current) : []
  }
  const listeners: Readonly<Record<string, (event: Event) => void>> = {
    focusin: begin,
    change: begin,
    input: (event) => {
      const { type, value } = event.target as Field
      const { data } = event as InputEvent
      const isHalf = type === 'number' && data && !value.endsWith(data)
      seen = isHalf ? (value || typed ? seen : '') + data : value
      typed = value
    },
    // By these a page takes or drops what was typed, and may then draw the field for the next.
    keydown: (event) => {
      if (/^(Enter|Escape)$/.test((event as KeyboardEvent).key)) typed = undefined
    },
    // That is all that comes when the person has been in another window.
    focus: follow,
    // A page may save what it finds in a field that is left.
    blur: (event) => isMoving && event.stopImmediatePropagation(),
    focusout: (event) => {
      if (isMoving) event.stopImmediatePropagation()
      // Whoever only goes to another window comes back to it.
      else if (page.activeElement !== event.target) {
        current = undefined
        places = []
      }
    },
  }
  for (const [type, listener] of Object.entries(listeners)) addEventListener(type, listener, true)
  new MutationObserver(follow).observe(page, { childList: true, characterData: true, subtree: true })
}
