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
    'button[role=combobox][value]'
  /** What each field has shown when a row changed, and whenever somebody pressed something, typed or went on to another field. */
  const shown = new WeakMap<Field, readonly string[]>()
  let inputs = 0
  const lastInputs = new WeakMap<EventTarget, number>()

  const isSame = (one: unknown, other: unknown) => JSON.stringify(one ?? '') === JSON.stringify(other ?? '')
  const fieldsIn = (place: ParentNode) => [...place.querySelectorAll<Field>(fieldNames)]
  const isField = (place: Element | null): place is Field => place?.matches(fieldNames) === true
  const textOf = (field: Field) =>
    field.type === 'checkbox' ? String((field as HTMLInputElement).checked) : field.value
  function isWrittenAs(text: string, value: unknown): boolean {
    const number = text.replaceAll(/\s/g, '').replace(',', '.')
    if (typeof value === 'number') return number !== '' && Number(number) === value
    const isMoment = /T\d\d:\d\d/.test(text) && Date.parse(text) === Date.parse(String(value))
    // Pickers hold the id of the row to which a link leads.
    const plain = [value].flat().map((one) => (one as { id?: unknown } | null)?.id ?? one)
    return text === String(plain) || isMoment || (text !== '' && text === formatDay(value))
  }

  const hasShown = (field: Field, value: unknown) => shown.get(field)?.some((text) => isWrittenAs(text, value)) === true
  function noteField(field: Field): void {
    const [before = [], text] = [shown.get(field), textOf(field)]
    if (before.at(-1) === text) return
    shown.set(field, [...before, text].slice(-mostKept))
    // Pickers tell nobody that something was chosen.
    if (field.localName === 'button' && before.length > 0) lastInputs.set(field, ++inputs)
  }
  function noteFields(): WeakSet<Field> {
    const fields = fieldsIn(page)
    fields.forEach(noteField)
    return new WeakSet(fields)
  }
  for (const type of ['pointerdown', 'focusin']) page.addEventListener(type, noteFields, { capture: true })
  // A page may have filled in its form since.
  page.addEventListener('keydown', ({ target }) => isField(target as Element) && noteField(target as Field), true)
  page.addEventListener('input', ({ target }) => target && lastInputs.set(target, ++inputs), true)

  /** The nearest place around whose fields show all of these values. A place with many more fields is a list of rows, and no form. */
  function formAround(place: Element | null, values: readonly unknown[]): readonly Field[] {
    if (values.filter((value) => !isSame(value, '')).length < 2) return []
    for (let around = place; around; around = around.parentElement) {
      const fields = fieldsIn(around)
      if (fields.length >= 2 * values.length) return []
      if (values.every((value) => fields.some((field) => isWrittenAs(textOf(field), value)))) return fields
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
    // Empty fields and ticks are alike everywhere.
    const isWritten = (text: string) =>
      !/^(true|false)?$/.test(text) && values.some((value) => isWrittenAs(text, value))
    return { fields, isSure: values.length > 1 && fields.map(textOf).some(isWritten) }
  }

  return () => {
    interface Change {
      readonly before: Known
      /** What somebody else has changed, and nobody here since. */
      readonly keys: readonly string[]
      /** The fields that the page had then. Later ones have begun with the new values. */
      readonly fields: WeakSet<Field>
      readonly afterInput: number
    }
    const rows = new Map<string, { readonly row: Known; readonly changes: readonly Change[] }>()
    /** What could not be saved, and may be tried again. */
    const refused = new Map<string, Values>()
    const savedVersions = new Map<string, number>()

    return {
      /** To be called once the page has drawn them. */
      noteRows(read: readonly Known[]): void {
        let fields: WeakSet<Field> | undefined
        for (const row of read) {
          const { row: before, changes = [] } = rows.get(row._id) ?? {}
          if (before && (before === row || before._version > row._version)) continue
          // What is being saved here is drawn in the row while that still has the version before.
          if (!before || before._version === row._version) {
            rows.set(row._id, { row, changes })
            continue
          }
          fields ??= noteFields()
          const keys = Object.keys(row).filter((key) => !isSame(row[key], before[key]))
          const change = { before, keys, fields, afterInput: inputs }
          rows.set(row._id, { row, changes: [...changes, change].slice(-mostKept) })
        }
      },
      noteSaved(row: Known, saved: Values = {}): void {
        const { changes = [] } = rows.get(row._id) ?? {}
        const left = changes.map((change) => ({ ...change, keys: change.keys.filter((key) => !(key in saved)) }))
        rows.set(row._id, { row, changes: left })
        refused.delete(row._id)
        savedVersions.set(row._id, row._version)
      },
      /** Nobody else has changed it since. */
      isSavedHere: ({ _id, _version }: Known) => savedVersions.get(_id) === _version,
      /** All that have been shown, as they were last. */
      rowsSeen: () => [...rows.values()].map(({ row }) => row),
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
      meantValues(id: string, given: Values): Meant<Known> {
        const known = rows.get(id)
        if (!known || known.changes.length === 0 || !given) return { patch: given }
        const { row, changes } = known
        const values = Object.entries(given)
        const isAsIn = (other: Known) => other !== row && values.every(([key, value]) => isSame(value, other[key]))
        // One row is being copied into another.
        if (values.length > 1 && [...rows.values()].some((other) => isAsIn(other.row))) return { patch: given }
        const { fields, isSure } = sourceOf(given)
        let typedOn: Known | undefined
        function isMeant([key, value]: [string, unknown]): boolean {
          const again = refused.get(id)
          if (isSame(value, row[key]) || (again && key in again && isSame(value, again[key]))) return true
          const behind = fields.filter((field) => isWrittenAs(textOf(field), value))
          // One of them is no field's then, and nobody knows which.
          if (behind.length < values.filter(([, other]) => isSame(other, value)).length) return true
          // Whoever has seen the present value means another one.
          if (behind.some((field) => hasShown(field, row[key]) || isWrittenAs(textOf(field), row[key]))) return true
          const change = changes.findLast(
            ({ before, keys, fields }) =>
              keys.includes(key) && behind.some((field) => fields.has(field) && hasShown(field, before[key])),
          )
          if (!change) return true
          const { before, afterInput } = change
          const isTyped = behind.some((field) => (lastInputs.get(field) ?? 0) > afterInput)
          const isFormer = behind.some((field) => isWrittenAs(textOf(field), before[key]))
          if (isFormer && !(isSure && isTyped)) return !isSure
          typedOn = before
          return true
        }
        const patch = Object.fromEntries(values.filter(isMeant))
        return { patch, ...(typedOn && { typedOn }) }
      },
    }
  }
}
