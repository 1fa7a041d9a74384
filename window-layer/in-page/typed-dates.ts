import { foldDigits } from '../../shared/kit/texts/fold-digits'

// The engine goes on to the next part of a date field only at the keys that have "/", "-" and "." on an English keyboard.
// Elsewhere it writes all digits into one part: on a Portuguese one "30/11/2026" is the 26th of whatever month stood there.

const FIRST = { capture: true }

const PARTS = ['year', 'month', 'day'] as const

/** The parts as the person's computer shows them. */
function ownOrder(): readonly string[] {
  const shown = new Intl.DateTimeFormat(undefined, { calendar: 'gregory' }).formatToParts()
  return shown.map(({ type }) => type).filter((type) => PARTS.some((part) => part === type))
}

/** By how many years other calendars are ahead of that of the fields, and how their years begin in our time. */
const OTHER_CALENDARS: Readonly<Record<string, { readonly ahead: number; readonly years: RegExp }>> = {
  buddhist: { ahead: 543, years: /^2[456]/ },
  persian: { ahead: -621, years: /^1[34]/ },
}
const ownCalendar = () => new Intl.DateTimeFormat().resolvedOptions().calendar
/** The Persian year begins in March. */
const MOST_DAYS_LATER = 90

/**
 * The day by the calendar of the fields, "2027-01-01" for "2570-01-01" on a Thai computer and for "1405-10-11" on a Persian
 * one. The engine writes fields in the signs of these countries, but takes such years for its own.
 */
export function inCalendarOfFields(date: string, calendar = ownCalendar()): string | undefined {
  const other = OTHER_CALENDARS[calendar]
  if (!other?.years.test(date)) return date
  const [year, month, day] = date.split('-').map(Number) as [number, number, number]
  const format = new Intl.DateTimeFormat('en-US', { calendar, timeZone: 'UTC' })
  for (let later = 0; later < MOST_DAYS_LATER; later++) {
    const moment = new Date(Date.UTC(year - other.ahead, month - 1, day + later))
    if (format.format(moment).startsWith(`${month}/${day}/${year}`)) return moment.toISOString().slice(0, 10)
  }
  return undefined
}

type Order = readonly string[]

/** The date as fields hold it, once it has been typed as a whole in this order. */
function dateInOrder(typed: string, order: Order, year = '\\d{4}'): string | undefined {
  const pattern = (digits: string, between: string) =>
    new RegExp(`^${order.map((part) => `(${part === 'year' ? year : digits})`).join(between)}$`)
  const found = pattern('\\d\\d?', '\\D+').exec(typed) ?? pattern('\\d\\d', '').exec(typed)
  const parts = PARTS.map((part) => found?.[order.indexOf(part) + 1])
  const date = inCalendarOfFields(parts.map((part, place) => part?.padStart(place ? 2 : 4, '0')).join('-'))
  if (!date) return undefined
  const moment = new Date(date)
  // The 31st of February would be a day of March.
  return !Number.isNaN(moment.getTime()) && moment.toISOString().startsWith(date) ? date : undefined
}

/**
 * The same in the person's own order. Who writes "30/11/2026" on a computer that puts the month first means what alone it can be:
 * the engine would make it the 11th of December.
 */
function dateOf(typed: string, order: Order = ownOrder()): string | undefined {
  const others = [PARTS.toReversed(), ['month', 'day', 'year']].map((other) => dateInOrder(typed, other))
  const [only, ...more] = others.filter((date) => date !== undefined)
  return dateInOrder(typed, order) ?? dateInOrder(typed, PARTS) ?? (more.length > 0 ? undefined : only)
}

/** Where a date ends, and a time may follow: behind a digit, or behind the eighth of eight in a row. */
const ENDS_OF_DATE = /(?<=\d)(?=\D)|(?<=^\d{8})/g

/** The date of a text such as "11/30/2026 2:30 PM", and what stands behind it; nothing before the date is whole. */
export function dateAndRest(typed: string, order: Order = ownOrder()): [date: string, rest: string] | undefined {
  for (const { index } of typed.matchAll(ENDS_OF_DATE)) {
    const begun = typed.slice(0, index)
    const date = dateOf(begun, order) ?? withWholeYear(dateInOrder(begun, order, '\\d\\d') ?? '')
    // "10:11:12" is a time.
    if (date && !/^00|:/.test(date + begun)) return [date, typed.slice(index)]
  }
  return undefined
}

export function write(field: HTMLInputElement, value: string): void {
  field.value = value
  for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true, composed: true }))
}

/** Keys that only change what others write. */
export const WRITES_NOTHING = /^(?:Shift|AltGraph|CapsLock|NumLock)$/

/** Of the signs, the engine hears only these keys, whatever is written on them, and none of the numeric keypad. */
const GOES_ON = /^(?:Period|Slash|Minus|Comma|Semicolon)$/

/** Whether a sign is typed at which the engine doesn't go on to the next part. */
export const staysInPart = ({ key, code }: KeyboardEvent) =>
  key.length === 1 && /[^\d\s]/.test(foldDigits(key)) && !GOES_ON.test(code)

const isDateField = (target: EventTarget | null | undefined): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.type === 'date' && !target.readOnly

/** The engine pastes nothing into a date field, and the old date would stay there. */
function pasteDate(event: ClipboardEvent): void {
  const [target] = event.composedPath()
  if (!event.isTrusted || !isDateField(target)) return
  const pasted = foldDigits(event.clipboardData?.getData('text/plain') ?? '').trim()
  // In this order "20121104" is not the 20th of December 1104.
  const date = dateInOrder(pasted, PARTS) ?? dateOf(pasted)
  if (date) write(target, date)
}

/** As when only the year of a date is typed. */
function keepOtherYear({ isTrusted, target }: Event): void {
  const date = isTrusted && isDateField(target) && inCalendarOfFields(target.value)
  if (date && date !== target.value) target.value = date
}

const MOST_YEARS_AHEAD = 10

/**
 * The date with the year that people mean by two digits: one of the next ten, or of the ninety before. The engine takes "27"
 * for the year 27. By other calendars they may mean several years.
 */
export function withWholeYear(date: string, thisYear = new Date().getFullYear(), calendar = ownCalendar()): string {
  if (!/^00\d\d-/.test(date) || calendar !== 'gregory') return date
  const year = thisYear - (thisYear % 100) + Number(date.slice(2, 4))
  return `${year > thisYear + MOST_YEARS_AHEAD ? year - 100 : year}${date.slice(4)}`
}

export function endYear(field: HTMLInputElement): void {
  const date = withWholeYear(field.value)
  if (date !== field.value) write(field, date)
}

/** Else Tab would lead to the field's next part. */
export function leaveByTab(field: HTMLInputElement): void {
  field.disabled = true
  setTimeout(() => {
    field.disabled = false
  })
}

/** A date that is typed or pasted as a whole comes into its field as it was written. Behind a typed one, Tab leaves the field. */
export function keepTypedDates(): void {
  let field: HTMLInputElement | undefined
  let typed = ''
  let isUnheard = false
  /** Where a date has been typed in part, and its year may still be written on. */
  let changed: EventTarget | undefined
  const leave = (event: Event) => {
    const [target] = event.composedPath()
    if (target !== changed || !isDateField(target)) return
    changed = undefined
    // The engine writes the last part once more as the keyboard leaves it.
    setTimeout(endYear, 0, target)
  }
  const begin = (next?: HTMLInputElement) => {
    field = next
    typed = ''
    isUnheard = false
  }
  /** Where the engine has it all in one part, also one such as "30/11/26". */
  const typedDate = () => dateOf(typed) ?? (isUnheard ? dateAndRest(`${typed} `)?.[0] : undefined)
  addEventListener('pointerdown', () => begin(), FIRST)
  addEventListener('paste', pasteDate, FIRST)
  addEventListener('input', keepOtherYear, FIRST)
  addEventListener('focusout', leave, FIRST)
  addEventListener(
    'keydown',
    (event) => {
      const { isTrusted, key, ctrlKey, altKey, metaKey, shiftKey } = event
      const [target] = event.composedPath()
      if (!isTrusted || !isDateField(target)) return
      if (target !== field) begin(target)
      if (WRITES_NOTHING.test(key)) return
      if (key === 'Tab' && !shiftKey && typedDate()) {
        leaveByTab(target)
      }
      if (key.length > 1 || ctrlKey || altKey || metaKey) return begin()
      const last = dateOf(typed.replace(/\D+$/, ''))
      typed += foldDigits(key)
      isUnheard ||= staysInPart(event)
      // Behind a whole date, another one begins.
      if (last && /\d$/.test(typed) && !dateOf(typed)) typed = foldDigits(key)
      const date = typedDate()
      changed = date ? undefined : target
      if (!date) return
      event.preventDefault()
      write(target, date)
    },
    FIRST,
  )
}
