type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement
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
  const fieldNames = 'input:not([type=radio], [type=password], [type=hidden], [aria-hidden=true]), textarea, select'
  /** What each field has shown when a row changed, and whenever somebody pressed something or went on to another field. */
  const shown = new WeakMap<Field, readonly string[]>()

  const isSame = (one: unknown, other: unknown) => JSON.stringify(one ?? '') === JSON.stringify(other ?? '')
  const fieldsIn = (place: ParentNode) => [...place.querySelectorAll<Field>(fieldNames)]
  const textOf = (field: Field) =>
    field.type === 'checkbox' ? String((field as HTMLInputElement).checked) : field.value
  const isWrittenAs = (text: string, value: unknown) =>
    typeof value === 'number'
      ? text !== '' && Number(text.replace(',', '.')) === value
      : text === String(value ?? '') || (text !== '' && text === formatDay(value))

  function noteFields(): void {
    for (const field of fieldsIn(page)) {
      const [before = [], text] = [shown.get(field), textOf(field)]
      if (before.at(-1) !== text) shown.set(field, [...before, text].slice(-mostKept))
    }
  }
  for (const type of ['pointerdown', 'focusin']) page.addEventListener(type, noteFields, { capture: true })

  /** The fields out of which these values are being saved; none where a button or a drag has chosen them. */
  function fieldsBehind(patch: Values): readonly Field[] {
    const press = window.event
    // What is dragged is meant, whatever a form beside it shows.
    if (press && /^(drag|drop|pointer|mouse|touch)/.test(press.type)) return []
    const place = press?.target instanceof Element ? press.target : page.activeElement
    const form = place?.closest('form, dialog, [role=dialog], [role=alertdialog]')
    if (form) return fieldsIn(form)
    if (place?.matches(fieldNames)) return [place as Field]
    const values = Object.values(patch)
    if (values.filter((value) => !isSame(value, '')).length < 2) return []
    for (let around = place; around; around = around.parentElement) {
      const fields = fieldsIn(around)
      if (values.every((value) => fields.some((field) => isWrittenAs(textOf(field), value)))) return fields
    }
    return []
  }

  return () => {
    /** `keys` are what somebody else has changed, and nobody here since. */
    type Change = { readonly before: Known; readonly keys: readonly string[] }
    const rows = new Map<string, { readonly row: Known; readonly changes: readonly Change[] }>()
    /** What could not be saved, and may be tried again. */
    const refused = new Map<string, Values>()

    /** Whether somebody else has changed it. */
    function noteRow(row: Known): boolean {
      const { row: before, changes = [] } = rows.get(row._id) ?? {}
      if (before && (before === row || before._version > row._version)) return false
      // What is being saved here is drawn in the row while that still has the version before.
      const isTheirs = before !== undefined && before._version < row._version
      const keys = isTheirs ? Object.keys(row).filter((key) => !isSame(row[key], before[key])) : []
      rows.set(row._id, { row, changes: isTheirs ? [...changes, { before, keys }].slice(-mostKept) : changes })
      return isTheirs
    }
    return {
      /** To be called once the page has drawn them. */
      noteRows(read: readonly Known[]): void {
        if (read.filter(noteRow).length > 0) noteFields()
      },
      noteSaved(row: Known, saved: Values = {}): void {
        const { changes = [] } = rows.get(row._id) ?? {}
        const left = changes.map(({ before, keys }) => ({ before, keys: keys.filter((key) => !(key in saved)) }))
        rows.set(row._id, { row, changes: left })
        refused.delete(row._id)
      },
      noteRefused(id: string, values: Values): void {
        refused.set(id, { ...refused.get(id), ...values })
      },
      /** What of these values the person has typed or chosen. To be asked while the press is being heard. */
      meantValues(id: string, given: Values): Meant<Known> {
        const known = rows.get(id)
        if (!known || known.changes.length === 0 || !given) return { patch: given }
        const { row, changes } = known
        const fields = fieldsBehind(given)
        let typedOn: Known | undefined
        function isMeant([key, value]: [string, unknown]): boolean {
          const again = refused.get(id)
          if (isSame(value, row[key]) || (again && key in again && isSame(value, again[key]))) return true
          const texts = fields
            .filter((field) => isWrittenAs(textOf(field), value))
            .flatMap((field) => [...(shown.get(field) ?? []), textOf(field)])
          // Whoever has seen the present value means another one.
          if (texts.some((text) => isWrittenAs(text, row[key]))) return true
          const copied = changes.findLast(
            ({ before, keys }) => keys.includes(key) && texts.some((text) => isWrittenAs(text, before[key])),
          )?.before
          if (copied && isSame(value, copied[key])) return false
          typedOn = copied ?? typedOn
          return true
        }
        const patch = Object.fromEntries(Object.entries(given).filter(isMeant))
        return { patch, ...(typedOn && { typedOn }) }
      },
    }
  }
}
