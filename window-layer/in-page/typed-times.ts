import { foldDigits } from '../../shared/kit/fold-digits'
import { dateAndRest, endYear, leaveByTab, write } from './typed-dates'

// The engine waits for Tab between a date and its time, and before "PM": "11/30/2026 2:30 PM" was in the year 20262, and "2:30 PM"
// in the night.

const FIRST = { capture: true }

/** As in "2:30 PM", "at 14.30", "1430", "9 Uhr" and, of a time that is still being typed, "14:3". */
const TIME = /^\D*(\d\d?)(?:([:.h]?)([0-5]\d|(?<=[:.h])\d)([:.][0-5]\d)?)?(?:\s*([ap]).*|\D*)$/i

/** The time as fields hold it, with the seconds where they were typed, and whether the engine would take it for another one. */
export function timeOf(typed: string): { time: string; isMistaken: boolean } | undefined {
  const [found, hours, sign, minutes = '00', seconds = '', half] = TIME.exec(typed) ?? []
  const hour = half ? (Number(hours) % 12) + (/p/i.test(half) ? 12 : 0) : Number(hours)
  if (!found || hour > 23) return undefined
  const isMistaken = Boolean(half) || (Boolean(sign) && hour > 12)
  return {
    time: `${String(hour).padStart(2, '0')}:${minutes.padStart(2, '0')}${seconds.replace('.', ':')}`,
    isMistaken,
  }
}

const isTimeField = (target: EventTarget | undefined): target is HTMLInputElement =>
  target instanceof HTMLInputElement && /^(?:datetime-local|time)$/.test(target.type) && !target.readOnly

const showsSeconds = ({ step, value }: HTMLInputElement) =>
  (step !== '' && Number(step) % 60 !== 0) || /:\d\d:/.test(value)

interface Typing {
  /** Since the date, if there was one. */
  readonly typed: string
  readonly date?: string
  /** What the field holds as long as the time behind the date is none. */
  readonly withoutTime?: string
  /** The engine gets none of it, as it would go on with the date. */
  readonly isKept?: boolean
  readonly isDone?: boolean
}

const NOTHING: Typing = { typed: '' }

/** What has been typed with the next character, which the engine gets only where it understands it. */
function typeOn(field: HTMLInputElement, before: Typing, typed: string): Typing {
  const set = (value: string) => value !== field.value && write(field, value)
  const [date, rest = ''] = (field.type !== 'time' && !before.date && dateAndRest(typed)) || []
  const [oldDay, oldTime] = field.value.split('T')
  const withoutTime = oldTime ? `${date}T${oldTime}` : ''
  const now = date ? { date, typed: rest, isKept: true, withoutTime } : { ...before, typed }
  const found = timeOf(now.typed)
  const isWhole = now.isKept || found?.isMistaken || (now.date && /^\d{4}$/.test(typed))
  // "15.11" may be the beginning of a date.
  const isTime = now.date || field.type === 'time' || /:|\d\d\s*[ap]/i.test(typed)
  const day = now.date ?? oldDay
  if (found && isWhole && isTime && (day || field.type === 'time')) {
    const time = found.time.slice(0, showsSeconds(field) ? undefined : 'HH:MM'.length)
    set(field.type === 'time' ? time : `${day}T${time}`)
    return { ...now, isDone: true }
  }
  if (now.withoutTime === undefined) return now
  // Of "24:30", the first digit was a time.
  set(now.withoutTime)
  return { ...now, isDone: false }
}

/** Behind a date, Tab leads to its time, and behind both out of the field. */
function tabOn(field: HTMLInputElement, now: Typing): Typing {
  if (now.isDone) {
    leaveByTab(field)
    return NOTHING
  }
  // The engine has eight digits in a row in the first part, and doesn't come to the time.
  if (now.isKept && !now.typed) return { ...now, typed: ' ' }
  const [date] = dateAndRest(`${now.typed} `) ?? []
  return date ? { typed: '', date } : NOTHING
}

/** The engine pastes nothing there. */
function pasteTime(event: ClipboardEvent): void {
  const [target] = event.composedPath()
  if (!event.isTrusted || !isTimeField(target)) return
  typeOn(target, { typed: '', isKept: true }, foldDigits(event.clipboardData?.getData('text/plain') ?? '').trim())
}

/** A time that is typed or pasted as a whole, alone or behind its date, comes into its field as it was written. */
export function keepTypedTimes(): void {
  let field: HTMLInputElement | undefined
  let now = NOTHING
  const typeKey = (event: KeyboardEvent) => {
    const { isTrusted, key, ctrlKey, altKey, metaKey, shiftKey } = event
    const [target] = event.composedPath()
    if (!isTrusted || !isTimeField(target) || key === 'Shift' || key === 'AltGraph') return
    if (target !== field) now = NOTHING
    field = target
    const isErased = now.isKept && key === 'Backspace'
    if (key === 'Tab' && !shiftKey) now = tabOn(target, now)
    else if (!isErased && (key.length > 1 || ctrlKey || altKey || metaKey)) now = NOTHING
    else {
      now = typeOn(target, now, isErased ? now.typed.slice(0, -1) : now.typed + foldDigits(key))
      if (now.isKept || now.isDone) event.preventDefault()
    }
  }
  const leave = (event: Event) => {
    if (event.composedPath()[0] !== field) return
    // The engine writes the last part once more as the keyboard leaves it.
    if (field) setTimeout(endYear, 0, field)
    field = undefined
  }
  addEventListener('pointerdown', () => (now = NOTHING), FIRST)
  addEventListener('paste', pasteTime, FIRST)
  addEventListener('focusout', leave, FIRST)
  addEventListener('keydown', typeKey, FIRST)
}
