import {
  fullYear,
  monthNamed,
  ORDINAL,
  orderOfNumbers,
  plainDate,
  weekdayNamed,
} from '@quendal/design-system/typed-dates'
import { capitalize } from '@quendal/kit/capitalize'
import { dateOrderOf } from '@quendal/kit/format-time'
import { calendarPartsInZone, momentOfWallTime } from '@quendal/kit/format-time/wall-clock'
import { inQuotes } from '@quendal/kit/text-direction'

export type TypedDate =
  | {
      readonly ok: true
      /** YYYY-MM-DD. */
      readonly day: string
      readonly instant?: string
      /** About a time that clocks showed twice, or not at all. */
      readonly note?: string
    }
  | { readonly ok: false; readonly why: string }

export interface TypedDateOptions {
  readonly withTime?: boolean
  /** The time zone of a typed time. */
  readonly zone?: string | null
  readonly locale?: string
}

/** Carries the sentence that says why a text is no date. */
class Unreadable extends Error {}

const MONTHS = 'january february march april may june july august september october november december'.split(' ')

const ADVICE = 'Write it as 2026-10-03, or with the year in full the way your spreadsheet writes dates.'
const MOMENT = /^(\d{4})-(\d{2})-(\d{2})[T ](\d{2}:\d{2}(?::\d{2}(?:\.\d+)?)?)(Z|[+-]\d{2}:?\d{2})$/i
const MARKER = String.raw`[ap]\.?(?:m\.?)?`
const TRAILING_TIME = new RegExp(
  String.raw`(?:^|[\s,T])(?:(?:at|um|à) )?(\d{1,4}(?::\d{1,2}){0,2}(?:\s*${MARKER})?)$`,
  'i',
)
/** "14h30", "14.30 Uhr" and "9 Uhr". */
const HOURS_IN_WORDS = /(?<![\d.,/-])(\d{1,2}) ?(?:h ?(\d{2})?|[.:]?(\d{2})? ?uhr)$/i
/** As the British write it: "2.30 pm". */
const POINT_IN_TIME = new RegExp(String.raw`(?<![\d.,/-])(\d{1,2})\.(\d{2})(?=\s*${MARKER}$)`, 'i')
const CLOCK_TIME = new RegExp(String.raw`^(\d{1,2})(?::(\d{2}))?(?::(\d{2}))?\s*(${MARKER})?$`, 'i')
const RUN_TOGETHER_TIME = new RegExp(String.raw`^(\d{1,2})(\d{2})\s*(${MARKER})$`, 'i')
/** As in "terça-feira". */
const WORD = /(?<![\p{L}\p{M}\d])(\p{L}[\p{L}\p{M}]*(?:-\p{L}+)*)\.?,?/gu
/** The last point is Korean, Hungarian and Croatian: "2026. 12. 31." */
const THREE_NUMBERS = /^(\d{1,4})[/.-] ?(\d{1,2})[/.-] ?(\d{1,4})\.?$/
/** As in "the 5th of March", "den 5. März", "le 5 mars" and "5 de marzo del 2026". */
const SKIPPED_WORDS = ['of', 'the', 'den', 'le', 'de', 'del', '']
/** No date is longer, and the patterns could take long over a longer text. */
const LONGEST = 100

interface Day {
  readonly year: number
  readonly month: number
  readonly day: number
}

interface Clock {
  readonly hour: number
  readonly minute: number
  readonly second: number
}

const twoDigits = (value: number) => String(value).padStart(2, '0')
const dayText = ({ year, month, day }: Day) => `${year}-${twoDigits(month)}-${twoDigits(day)}`

function problemOf({ year, month, day }: Day): string | undefined {
  if (!(year >= 1000 && year <= 9999)) return 'has no four-digit year.'
  if (month < 1 || month > 12) return `names no month (month ${month}).`
  return day < 1 || day > new Date(Date.UTC(year, month, 0)).getUTCDate() ? 'is not a day on the calendar.' : undefined
}

function clockOf(text: string): Clock | undefined {
  const [, hours = '', minutes = '0', seconds = '0', marker = ''] =
    CLOCK_TIME.exec(text) ??
    (([all, hour, minute, mark]) => [all, hour, minute, '0', mark])(RUN_TOGETHER_TIME.exec(text) ?? [])
  const [shown, minute, second] = [hours, minutes, seconds].map(Number) as [number, number, number]
  if (!hours || (marker && (shown < 1 || shown > 12))) return undefined
  const hour = marker ? (shown % 12) + (/^p/i.test(marker) ? 12 : 0) : shown
  return hour <= 23 && minute <= 59 && second <= 59 ? { hour, minute, second } : undefined
}

/** Any day whose year doesn't stand in front with all its digits. The sign is what stands between them. */
function dayInOrder(numbers: readonly [string, string, string], sign: string, locale: string | undefined): Day {
  const order = orderOfNumbers(numbers, sign, locale)
  const [one, two, three] = numbers
  const [year, month, day] = order === 'ymd' ? numbers : order === 'dmy' ? [three, two, one] : [three, one, two]
  return { year: Number(fullYear(year)), month: Number(month), day: Number(day) }
}

function dayOfDigits(digits: string, locale: string | undefined): Day {
  const cut = (...ends: number[]) => ends.map((end, place) => digits.slice(ends[place - 1] ?? 0, end))
  const [one = '', two = '', three = ''] = cut(2, 4, digits.length)
  const first = dayInOrder([one, two, three], '', locale)
  if (digits.length === 6) return first
  const [longYear, thenMonth, thenDay] = cut(4, 6, 8).map(Number) as [number, number, number]
  const yearFirst = { year: longYear, month: thenMonth, day: thenDay }
  return dateOrderOf(locale) === 'ymd' || (problemOf(first) && !problemOf(yearFirst)) ? yearFirst : first
}

const isMonth = (word: string, locale: string | undefined) => monthNamed(word, locale) !== undefined

/** In French, Spanish and Italian, "mar" is March and Tuesday. It is a Tuesday where a month follows: "mar. 5 janv. 2027". */
const isWeekday = (word: string, rest: string, locale: string | undefined) =>
  weekdayNamed(word, locale) !== undefined &&
  (!isMonth(word, locale) ||
    THREE_NUMBERS.test(rest.trim()) ||
    Array.from(rest.matchAll(WORD)).some(([, next = '']) => isMonth(next, locale)))

type Refuse = (why: string, advice?: string) => Unreadable

function dayOfWords(text: string, locale: string | undefined, refuse: Refuse): Day {
  const [years, days, others]: [string[], string[], string[]] = [[], [], []]
  let month: number | undefined
  for (const word of text.toLowerCase().split(/[\s,/.-]+/)) {
    const [, digits] = ORDINAL.exec(word) ?? []
    const named = monthNamed(word, locale)
    if (digits) (digits.length === 4 ? years : digits.length <= 2 ? days : others).push(digits)
    else if (named !== undefined) {
      if (month !== undefined) throw refuse('names two months.')
      month = named + 1
    } else if (!SKIPPED_WORDS.includes(word)) throw refuse('is not a date this can read.')
  }
  // In "5-Jun-26" the second number is the year.
  if (years.length === 0 && days.length === 2) years.push(...days.splice(1).flatMap((digits) => fullYear(digits) ?? []))
  const [year, ...moreYears] = years
  const [day, ...moreDays] = days
  if (month === undefined) throw refuse('is not a date this can read.')
  if (year === undefined) {
    if (others.length > 0) throw refuse('has no four-digit year.')
    const example = `${day ?? 3} ${MONTHS[month - 1]} 2026`
    throw refuse('has no year, and which year it means is a guess.', `Write the year too (${example}).`)
  }
  if (day === undefined || moreYears.length + moreDays.length + others.length > 0)
    throw refuse('is not a date this can read.')
  return { year: Number(year), month, day: Number(day) }
}

function readDay(text: string, locale: string | undefined, refuse: Refuse): Day {
  if (/^(?:\d{6}|\d{8})$/.test(text)) return dayOfDigits(text, locale)
  const [isThree, first = '', second = '', third = ''] = THREE_NUMBERS.exec(text) ?? []
  if (!isThree) return dayOfWords(text, locale, refuse)
  if (first.length === 4) return { year: Number(first), month: Number(second), day: Number(third) }
  return dayInOrder([first, second, third], text.charAt(first.length), locale)
}

/** 2:30 PM. */
const clockText = ({ hour, minute }: Clock) => `${hour % 12 || 12}:${twoDigits(minute)} ${hour < 12 ? 'AM' : 'PM'}`

const zoneName = (timeZone: string, instant: Date) =>
  new Intl.DateTimeFormat('en-US', { timeZone, timeZoneName: 'short' })
    .formatToParts(instant)
    .find(({ type }) => type === 'timeZoneName')?.value ?? timeZone

function atClock(day: Day, clock: Clock, zone: string | null | undefined) {
  const wallTime = Date.UTC(day.year, day.month - 1, day.day, clock.hour, clock.minute, clock.second)
  const moment = momentOfWallTime(wallTime, zone)
  const name = () => zoneName(moment.zone, moment.instant)
  const instant = moment.instant.toISOString()
  if (moment.clock === 'twice')
    return { instant, note: `${clockText(clock)} happens twice — saved the second (${name()})` }
  if (moment.clock === 'exact') return { instant }
  const date = `${capitalize((MONTHS[day.month - 1] ?? '').slice(0, 3))} ${day.day}`
  const saved = clockText(calendarPartsInZone(moment.instant, moment.zone))
  return { instant, note: `${clockText(clock)} doesn't exist on ${date} — saved ${saved} ${name()}` }
}

function read(typed: string, { withTime = false, zone, locale }: TypedDateOptions): TypedDate {
  const refuse: Refuse = (why, advice = ADVICE) => new Unreadable(`${inQuotes(typed)} ${why} ${advice}`)
  const checked = (day: Day): Day => {
    const problem = problemOf(day)
    if (problem) throw refuse(problem)
    return day
  }
  if (typed.length > LONGEST) throw refuse('is not a date this can read.')

  const plain = plainDate(typed)
  const [isMoment, year, month, date, time = '', offset = ''] = MOMENT.exec(plain) ?? []
  if (isMoment) {
    const written = dayText(checked({ year: Number(year), month: Number(month), day: Number(date) }))
    const instant = new Date(`${written}T${time}${offset.toUpperCase().replace(/^([+-]\d{2})(\d{2})$/, '$1:$2')}`)
    if (Number.isNaN(instant.getTime())) throw refuse('is not a moment this can read.')
    return {
      ok: true,
      day: dayText(calendarPartsInZone(instant, zone)),
      ...(withTime && { instant: instant.toISOString() }),
    }
  }

  const text = plain
    .replace(/(\d)T(\d)/, '$1 $2')
    .replace(HOURS_IN_WORDS, (_, hours, ...minutes) => `${hours}:${minutes.slice(0, 2).find(Boolean) ?? '00'}`)
    .replace(POINT_IN_TIME, '$1:$2')
  const trailing = TRAILING_TIME.exec(text)
  const isTime = trailing?.[1] && /:|[apm.]$/i.test(trailing[1])
  const clock = isTime && trailing[1] ? clockOf(trailing[1]) : { hour: 0, minute: 0, second: 0 }
  if (!clock) {
    throw new Unreadable(`${inQuotes(typed)} has a time of day that is not one. Write it as 14:30 or 2:30 PM.`)
  }
  const dayPart = (isTime ? text.slice(0, trailing.index) : text)
    .replace(WORD, (written, word, place, whole) =>
      isWeekday(word, whole.slice(place + written.length), locale) ? '' : written,
    )
    // As in "2026/3/5(木)".
    .replace('()', ' ')
    .replace(/\s+/g, ' ')
    .replace(/[\s,]+$/, '')
    .trim()
  const day = checked(readDay(dayPart, locale, refuse))
  return { ok: true, day: dayText(day), ...(withTime && atClock(day, clock, zone)) }
}

/** The day that a person means, in whatever way people and spreadsheets write it, or a sentence that says why not. */
export function readTypedDate(text: string, options: TypedDateOptions = {}): TypedDate {
  const typed = text.trim()
  if (!typed) return { ok: false, why: 'Nothing was typed.' }
  try {
    return read(typed, options)
  } catch (failure) {
    if (failure instanceof Unreadable) return { ok: false, why: failure.message }
    throw failure
  }
}
