import { foldDigits } from '../../shared/kit/texts/fold-digits'
import { dateAndRest, endYear, leaveByTab, staysInPart, WRITES_NOTHING, write } from './typed-dates'

// The engine waits for Tab between a date and its time, and before "PM": it takes "11/30/2026 2:30 PM" for a day in the year 20262,
// and "2:30 PM" for a time in the night.

const FIRST = { capture: true }

/** As in "2:30 PM", "at 14.30", "1430", "9 Uhr" and, of a time that is still being typed, "14:3". */
const TIME = /^\D*(\d\d?)(?:([:.h\t]?)([0-5]\d|(?<=[:.h\t])\d)([:.][0-5]\d)?)?(?:\s*([ap]).*|\D*)$/i

/** The time as fields hold it, with the seconds where they were typed, and what of it was written. */
export function timeOf(typed: string) {
  const [found, hours, sign, minutes = '', seconds = '', half] = TIME.exec(typed) ?? []
  // "45p" is typed by whoever goes on from the minutes.
  if (!found || Number(hours) > (half && !minutes ? 12 : 23)) return undefined
  const hour = half ? (Number(hours) % 12) + (/p/i.test(half) ? 12 : 0) : Number(hours)
  return {
    time: `${String(hour).padStart(2, '0')}:${minutes.padStart(2, '0')}${seconds.replace('.', ':')}`,
    isAfternoon: hour > 12,
    hasSign: Boolean(sign),
    hasMinutes: minutes.length === 2,
    hasHalf: Boolean(half),
  }
}

/** Whether fields show "2:30 PM". Without a language they don't, though its formats do. */
function countsTwelveHours(): boolean {
  const { hour12, locale } = new Intl.DateTimeFormat(undefined, { timeStyle: 'short' }).resolvedOptions()
  return Boolean(hour12) && !locale.endsWith('posix')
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
  /** A sign was typed at which the engine stays in its part. */
  readonly isUnheard?: boolean
  /** Somebody has moved within the field: a number alone may be any part. */
  readonly isWithin?: boolean
}

const NOTHING: Typing = { typed: '' }
const WITHIN: Typing = { typed: '', isWithin: true }

/** What has been typed with the next character, which the engine gets only where it understands it. */
function typeOn(field: HTMLInputElement, before: Typing, typed: string): Typing {
  const set = (value: string) => value !== field.value && write(field, value)
  const isAlone = field.type === 'time'
  const [date, rest = ''] = (!isAlone && !before.date && dateAndRest(typed)) || []
  const [oldDay, oldTime] = field.value.split('T')
  const withoutTime = oldTime ? `${date}T${oldTime}` : ''
  const now = date ? { date, typed: rest, isKept: true, withoutTime } : { ...before, typed }
  const found = timeOf(now.typed)
  const last = before.isDone ? timeOf(before.typed) : undefined
  // Behind a whole time, another one begins.
  if ((last?.hasHalf || (last?.hasMinutes && !found)) && /[^:.]\d$/.test(typed)) {
    return { typed: typed.slice(-1), isKept: true, isWithin: true }
  }
  const isMistaken = found?.hasHalf || (found?.hasSign && (now.isUnheard || (found.isAfternoon && countsTwelveHours())))
  const isWhole = now.isKept || isMistaken || ((now.date || isAlone) && /^\d{4}$/.test(typed))
  // "15.11" may be the beginning of a date.
  const isTime =
    now.date || typed.includes(':') || (isAlone && !now.isWithin) || (found?.hasMinutes && (isAlone || found.hasHalf))
  const day = now.date ?? oldDay
  if (found && isWhole && isTime && (day || isAlone)) {
    const time = found.time.slice(0, showsSeconds(field) ? undefined : 'HH:MM'.length)
    set(isAlone ? time : `${day}T${time}`)
    return { ...now, isDone: true }
  }
  if (now.withoutTime === undefined) return now
  // Of "24:30", the first digit was a time.
  set(now.withoutTime)
  return { ...now, isDone: false }
}

/** Where the engine stays in one part, it has a whole date there. */
const lostDateIn = (field: HTMLInputElement, { typed, date, isUnheard }: Typing): string | undefined =>
  isUnheard && !date && field.type !== 'time' ? dateAndRest(`${typed} `)?.[0] : undefined

/** Whether Tab leads from what has been typed to the time, to its minutes, or to "AM" and "PM", to which the engine doesn't come. */
function goesOnWithin(field: HTMLInputElement, now: Typing): boolean {
  if (lostDateIn(field, now)) return true
  const { typed, isDone, isKept } = now
  const time = isDone || (isKept && field.type === 'time') ? timeOf(typed) : undefined
  if (!time || time.hasHalf) return false
  const parts = typed.replace(/^\D+/, '').split(/[:.h\t]/i).length + (/\d{3}/.test(typed) ? 1 : 0)
  return parts < (time.isAfternoon || !countsTwelveHours() ? 2 : 3)
}

/** Behind a date, Tab leads to its time, from there to the next part of it, and behind both out of the field. */
function tabOn(field: HTMLInputElement, now: Typing): Typing {
  if (now.isDone) {
    leaveByTab(field)
    return NOTHING
  }
  // The engine has eight digits in a row in the first part, and doesn't come to the time.
  if (now.isKept && !now.typed) return { ...now, typed: ' ' }
  const [date] = (field.type !== 'time' && dateAndRest(`${now.typed} `)) || []
  return date ? { typed: '', date } : WITHIN
}

/** Writes such a date before the time that the field has. */
function keepLostDate(field: HTMLInputElement, now: Typing): boolean {
  const lost = lostDateIn(field, now)
  const [, time] = field.value.split('T')
  if (lost && time) write(field, `${lost}T${time}`)
  return Boolean(lost)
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
    if (!isTrusted || !isTimeField(target) || WRITES_NOTHING.test(key)) return
    if (target !== field) now = NOTHING
    field = target
    const isErased = now.isKept && now.typed && key === 'Backspace'
    const isNext = (key === 'Tab' || key === 'ArrowRight') && !shiftKey && goesOnWithin(target, now)
    if (key === 'Tab' && !shiftKey && !isNext) now = tabOn(target, now)
    else if (!isErased && !isNext && (key.length > 1 || ctrlKey || altKey || metaKey)) now = WITHIN
    else {
      if (staysInPart(event)) now = { ...now, isUnheard: true }
      now = typeOn(target, now, isErased ? now.typed.slice(0, -1) : now.typed + (isNext ? '\t' : foldDigits(key)))
      if (now.isKept || now.isDone || keepLostDate(target, now)) event.preventDefault()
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
