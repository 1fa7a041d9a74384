// The engine goes on to the next part of a date field only at the keys that have "/", "-" and "." on an English keyboard.
// Elsewhere it writes all digits into one part: on a Portuguese one "30/11/2026" is the 26th of whatever month stood there.

const FIRST = { capture: true }

const PARTS = ['year', 'month', 'day'] as const

/** The parts as the person's computer shows them. */
function ownOrder(): readonly string[] {
  const shown = new Intl.DateTimeFormat(undefined, { calendar: 'gregory' }).formatToParts()
  return shown.map(({ type }) => type).filter((type) => PARTS.some((part) => part === type))
}

/** The date as fields hold it, once it has been typed as a whole. */
function dateOf(typed: string, order = ownOrder()): string | undefined {
  const pattern = (digits: string, between: string) =>
    new RegExp(`^${order.map((part) => (part === 'year' ? '(\\d{4})' : `(${digits})`)).join(between)}$`)
  const found = pattern('\\d\\d?', '\\D+').exec(typed) ?? pattern('\\d\\d', '').exec(typed)
  const date = PARTS.map((part) => found?.[order.indexOf(part) + 1]?.padStart(2, '0')).join('-')
  const moment = new Date(date)
  // The 31st of February would be a day of March.
  return !Number.isNaN(moment.getTime()) && moment.toISOString().startsWith(date) ? date : undefined
}

function write(field: HTMLInputElement, date: string): void {
  field.value = date
  for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true, composed: true }))
}

const isDateField = (target: EventTarget | undefined): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.type === 'date' && !target.readOnly

/** The engine pastes nothing into a date field, and the old date would stay there. */
function pasteDate(event: ClipboardEvent): void {
  const [target] = event.composedPath()
  if (!event.isTrusted || !isDateField(target)) return
  const pasted = event.clipboardData?.getData('text/plain').trim() ?? ''
  // In this order "20121104" is not the 20th of December 1104.
  const date = dateOf(pasted, PARTS) ?? dateOf(pasted)
  if (date) write(target, date)
}

/** A date that is typed or pasted as a whole comes into its field as it was written. Behind a typed one, Tab leaves the field. */
export function keepTypedDates(): void {
  let field: HTMLInputElement | undefined
  let typed = ''
  const begin = (next?: HTMLInputElement) => {
    field = next
    typed = ''
  }
  addEventListener('pointerdown', () => begin(), FIRST)
  addEventListener('paste', pasteDate, FIRST)
  addEventListener(
    'keydown',
    (event) => {
      const { isTrusted, key, ctrlKey, altKey, metaKey, shiftKey } = event
      const [target] = event.composedPath()
      if (!isTrusted || !isDateField(target)) return
      if (target !== field) begin(target)
      if (key === 'Shift' || key === 'AltGraph') return
      if (key === 'Tab' && !shiftKey && dateOf(typed)) {
        // Else it would lead to the field's next part.
        target.disabled = true
        setTimeout(() => {
          target.disabled = false
        })
      }
      if (key.length > 1 || ctrlKey || altKey || metaKey) return begin()
      typed += key
      const date = dateOf(typed)
      if (!date) return
      event.preventDefault()
      write(target, date)
    },
    FIRST,
  )
}
