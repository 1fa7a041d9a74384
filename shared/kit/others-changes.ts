type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement | HTMLButtonElement
type Values = Readonly<Record<string, unknown>>
type Row = Values & { readonly _id: string; readonly _version: number }

interface Meant<Known extends Row> {
  /** Without what the fields have only gone on showing. */
  readonly patch: Values
  /** The row as it was when a value was typed that somebody else has changed since. */
  readonly typedOn?: Known
}

/**
 * What a form shows of a row stays as it was when somebody else changes that row. Applets often save all of a form, or each field
 * that is left, and what nobody has typed there would take the other person's change back. This follows the page's fields, and
 * answers what follows its rows. It travels into framed pages as text, and so uses nothing around it.
 */
export function othersChanges<Known extends Row>(page: Document, formatDay: (value: unknown) => string) {
  const mostKept = 20
  const fieldNames =
    'input:not([type=radio], [type=password], [type=hidden], [type=submit], [type=button], [aria-hidden=true]), textarea, select, ' +
    'button[role=combobox][value], button:is([role=checkbox], [role=switch]), :is(input[type=radio], button[role=radio]):is(:checked, [aria-checked=true])'
  /** What each field has shown when a row changed, and whenever somebody pressed something, typed or went on to another field. */
  const shown = new WeakMap<Element, readonly { readonly text: string; readonly afterChange: number }[]>()
  let lastChange = 0
  /** Which place each has among all fields that were ever shown. */
  const places = new WeakMap<Element, number>()
  let shownYet = 0
  let inputs = 0
  const lastInputs = new WeakMap<EventTarget, number>()

  const isSame = (one: unknown, other: unknown) => JSON.stringify(one ?? '') === JSON.stringify(other ?? '')
  /** Of radio buttons, only the chosen one is a field. What is known of it belongs to them all. */
  function ownerOf(field: Element): Element {
    const { type, name, role } = field as HTMLInputElement
    if (type === 'radio') return page.getElementsByName(name)[0] ?? field
    return (role === 'radio' && field.closest('[role=radiogroup]')) || field
  }
  const fieldsIn = (place: ParentNode) => [...place.querySelectorAll<Field>(fieldNames)]
  const isField = (place: Element | null): place is Field => place?.matches(fieldNames) === true
  function textOf(field: Field): string {
    if (/^(checkbox|switch)$/.test(field.role ?? '')) return String(field.ariaChecked === 'true')
    return field.type === 'checkbox' ? String((field as HTMLInputElement).checked) : field.value
  }
  function isWrittenAs(text: string, value: unknown): boolean {
    const number = text.replaceAll(/\s/g, '').replace(',', '.')
    if (typeof value === 'number') return number !== '' && Number(number) === value
    const isMoment = /T\d\d:\d\d/.test(text) && Date.parse(text) === Date.parse(String(value))
    // Pickers hold the id of the row to which a link leads.
    const plain = [value].flat().map((one) => (one as { id?: unknown } | null)?.id ?? one)
    return text === String(plain) || isMoment || (text !== '' && text === formatDay(value))
  }

  /** A form may have shown the same of another row before that change. */
  function hasShown(field: Field, value: unknown, sinceChange = 0): boolean {
    const texts = shown.get(ownerOf(field)) ?? []
    const first = texts.findLastIndex(({ afterChange }) => afterChange < sinceChange)
    return texts.slice(Math.max(0, first)).some(({ text }) => isWrittenAs(text, value))
  }
  function noteField(field: Field): void {
    const owner = ownerOf(field)
    const [before = [], text] = [shown.get(owner), textOf(field)]
    if (!places.has(owner)) places.set(owner, ++shownYet)
    if (before.at(-1)?.text === text) return
    shown.set(owner, [...before, { text, afterChange: lastChange }].slice(-mostKept))
    // Pickers tell nobody that something was chosen.
    if (field.localName === 'button' && before.length > 0) lastInputs.set(owner, ++inputs)
  }
  const noteFields = () => fieldsIn(page).forEach(noteField)
  for (const type of ['pointerdown', 'focusin']) page.addEventListener(type, noteFields, { capture: true })
  // A page may have filled in its form since.
  page.addEventListener('keydown', ({ target }) => isField(target as Element) && noteField(target as Field), true)
  page.addEventListener('input', ({ target }) => target && lastInputs.set(ownerOf(target as Element), ++inputs), true)

  /**
   * The nearest place around with fields that show some of these values, as others may be chosen by plain buttons or added by the
   * page, or one farther away that shows all. A place with many more fields is a list of rows, and no form.
   */
  function formAround(place: Element | null, values: readonly unknown[]): readonly Field[] {
    let isNearest = true
    for (let around = place; around; around = around.parentElement) {
      const fields = fieldsIn(around)
      if (fields.length >= 2 * values.length) return []
      const isShown = (value: unknown) => fields.some((field) => isWrittenAs(textOf(field), value))
      const shown = values.filter((value) => !isSame(value, '') && isShown(value))
      if (shown.length > 1 && (isNearest || values.every(isShown))) return fields
      // Farther away, other rows may happen to show what a button has chosen.
      isNearest &&= fields.length === 0
    }
    return []
  }
  /**
   * The fields out of which these values may be saved, and whether that is sure: a button may as well have chosen a value that
   * some other field shows, such as "nobody" or 1.
   */
  function sourceOf(patch: Values): { readonly fields: readonly Field[]; readonly isSure: boolean } {
    const press = window.event
    // What is dragged is meant, whatever a form beside it shows.
    if (press && /^(drag|drop|pointer|mouse|touch)/.test(press.type)) return { fields: [], isSure: false }
    const place = press?.target instanceof Element ? press.target : page.activeElement
    const values = Object.values(patch)
    if (values.length === 1 && isField(place)) return { fields: [place], isSure: press !== undefined }
    const form = place?.closest('form, dialog, [role=dialog], [role=alertdialog]')
    const fields = form ? fieldsIn(form) : formAround(place, values)
    const isShown = isField(place) && values.some((value) => isWrittenAs(textOf(place), value))
    if (fields.length === 0 && isShown) return { fields: [place], isSure: press !== undefined }
    // Empty fields and ticks are alike everywhere.
    const isWritten = (text: string) =>
      !/^(true|false)?$/.test(text) && values.some((value) => isWrittenAs(text, value))
    return { fields, isSure: values.length > 1 && fields.map(textOf).some(isWritten) }
  }

  const follow = () => {
    interface Change {
      readonly before: Known
      /** What somebody else has changed, and nobody here since. */
      readonly keys: readonly string[]
      /** The last of the fields that the page had then. Later ones have begun with the new values. */
      readonly lastField: number
      readonly afterInput: number
      readonly nth: number
    }
    const rows = new Map<string, { readonly row: Known; readonly changes: readonly Change[] }>()
    /** What could not be saved, and may be tried again. */
    const refused = new Map<string, Values>()

    return {
      /** To be called once the page has drawn them. */
      noteRows(read: readonly Known[]): void {
        let isNoted = false
        for (const row of read) {
          const { row: before, changes = [] } = rows.get(row._id) ?? {}
          if (before && (before === row || before._version > row._version)) continue
          // What is being saved here is drawn in the row while that still has the version before.
          if (!before || before._version === row._version) {
            rows.set(row._id, { row, changes })
            continue
          }
          if (!isNoted) {
            noteFields()
            lastChange += 1
          }
          isNoted = true
          const keys = Object.keys(row).filter((key) => !isSame(row[key], before[key]))
          const change = { before, keys, lastField: shownYet, afterInput: inputs, nth: lastChange }
          rows.set(row._id, { row, changes: [...changes, change].slice(-mostKept) })
        }
      },
      noteSaved(row: Known, saved: Values = {}): void {
        const { changes = [] } = rows.get(row._id) ?? {}
        const left = changes.map((change) => ({ ...change, keys: change.keys.filter((key) => !(key in saved)) }))
        rows.set(row._id, { row, changes: left })
        refused.delete(row._id)
      },
      noteRefused(id: string, values: Values): void {
        refused.set(id, { ...refused.get(id), ...values })
      },
      /** The row as it stands now, if nobody else has changed these values of it since this version. */
      presentRow(id: string, version: number, patch: Values): Known | undefined {
        const { row, changes = [] } = rows.get(id) ?? {}
        const isTheirs = ({ before, keys }: Change) => before._version >= version && keys.some((key) => key in patch)
        return changes.length < mostKept && !changes.some(isTheirs) ? row : undefined
      },
      /** What of these values the person has typed or chosen. To be asked while the press is being heard. */
      meantValues(id: string, given: Values, version = Number.POSITIVE_INFINITY): Meant<Known> {
        const known = rows.get(id)
        if (!known || known.changes.length === 0 || !given) return { patch: given }
        const { row, changes } = known
        const values = Object.entries(given)
        const isAsIn = (other: Known) => other !== row && values.every(([key, value]) => isSame(value, other[key]))
        const { fields, isSure } = sourceOf(given)
        /** Nobody has typed it, and it never stood there. */
        const isNew = ([key, value]: [string, unknown]) =>
          ![row, ...changes.map(({ before }) => before)].some((one) => isSame(value, one[key])) &&
          !fields.some((field) => lastInputs.has(ownerOf(field)) && isWrittenAs(textOf(field), value))
        // One row is being copied into another. Many rows are alike in what can be chosen.
        if (values.length > 1 && values.some(isNew) && [...rows.values()].some((other) => isAsIn(other.row))) {
          return { patch: given }
        }
        let typedOn: Known | undefined
        const isNumber = (key: string) => typeof row[key] === 'number'
        /** What a number of the patch may have been worked out from is another one by now. */
        let outdated = changes.find(({ before, keys }) => before._version >= version && keys.some(isNumber))?.before
        function isMeant([key, value]: [string, unknown]): boolean {
          const again = refused.get(id)
          if (isSame(value, row[key]) || (again && key in again && isSame(value, again[key]))) return true
          const behind = fields.filter((field) => isWrittenAs(textOf(field), value))
          // One of them is no field's then, and nobody knows which.
          if (behind.length < values.filter(([, other]) => isSame(other, value)).length) return true
          const { nth = 0 } = changes.findLast(({ keys }) => keys.includes(key)) ?? {}
          // Whoever has seen the present value means another one.
          if (behind.some((field) => hasShown(field, row[key], nth) || isWrittenAs(textOf(field), row[key]))) {
            return true
          }
          const change = changes.findLast(
            ({ before, keys, lastField }) =>
              keys.includes(key) &&
              behind.some((field) => Number(places.get(ownerOf(field))) <= lastField && hasShown(field, before[key])),
          )
          if (!change) return true
          const { before, afterInput } = change
          const isTyped = behind.some((field) => (lastInputs.get(ownerOf(field)) ?? 0) > afterInput)
          const isFormer = behind.some((field) => isWrittenAs(textOf(field), before[key]))
          if (isFormer && !(isSure && isTyped)) {
            if (isSure && isNumber(key)) outdated ??= before
            return !isSure
          }
          typedOn = before
          return true
        }
        const patch = Object.fromEntries(values.filter(isMeant))
        const isOneOfSeveral = values.filter(([key]) => isNumber(key)).length > 1
        // Such as a total.
        const isWorkedOut = values.some((entry) => isNumber(entry[0]) && isNew(entry))
        if (outdated && isOneOfSeveral && isWorkedOut) return { patch: given, typedOn: outdated }
        return { patch, ...(typedOn && { typedOn }) }
      },
    }
  }

  return Object.assign(follow, {
    /** Somebody goes on in another field, and has not seen what the page has put there. */
    handOn(field: Element, heir: Element): void {
      shown.set(heir, shown.get(field) ?? [])
      places.set(heir, places.get(field) ?? 0)
    },
  })
}
