// Reads stretches of time such as "Mar 3 – Jun 9, 2021" or "2019 – present".
import { readTypedDate } from '@quendal/design-system/written-dates'

export interface DateSpan {
  /** The words before the span. */
  readonly label: string
  /** YYYY-MM-DD. */
  readonly start: string
  /** Empty when the span goes on. */
  readonly end: string
  /** Both ends were named. */
  readonly ranged: boolean
}

const LONGEST = 120
const MONTHS = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ')
const MONTH = String.raw`(?<month>(?:${MONTHS.join('|')})[a-z]*)\.?`
const DAY = String.raw`(?<day>\d{1,2})(?:st|nd|rd|th)?`
const YEAR = String.raw`(?<year>\d{4})`
const QUARTER = 'q(?<quarter>[1-4])'

/** In the order in which they are tried. Those without a year take that of the other end. */
const FORMS = [
  String.raw`${YEAR}-(?<number>\d{2})-(?<day>\d{2})`,
  String.raw`(?<number>\d{1,2})/(?<day>\d{1,2})/${YEAR}`,
  `${MONTH} ${DAY},? ${YEAR}`,
  `${DAY} ${MONTH},? ${YEAR}`,
  `${MONTH} ${DAY}`,
  `${DAY} ${MONTH}`,
  String.raw`${YEAR}-(?<number>\d{2})`,
  `${MONTH},? ${YEAR}`,
  MONTH,
  `${QUARTER},? ${YEAR}`,
  `${YEAR} ${QUARTER}`,
  QUARTER,
  String.raw`(?<decade>\d{3})0s`,
  YEAR,
].map((form) => new RegExp(`^${form}$`, 'i'))
const BARE_YEAR = FORMS.length - 1

interface Stretch {
  readonly first: string
  readonly last: string
  readonly year: number
  readonly isBareYear: boolean
}

const dayText = (year: number, month: number, day: number) =>
  new Date(Date.UTC(2000, month - 1, day)).toISOString().replace(/^2000/, String(year).padStart(4, '0')).slice(0, 10)
const daysIn = (year: number, month: number) => new Date(Date.UTC(year, month, 0)).getUTCDate()

/** Which number of "3/9/2021" is the month, the person's country tells, unless there is no such day. */
function isoDayOfSlashed(words: string): string | undefined {
  if (!/^\d{1,2}\/\d{1,2}\/\d{4}$/.test(words)) return undefined
  const date = readTypedDate(words)
  return date.ok ? date.day : undefined
}

function stretchOf(text: string, yearAround?: number): Stretch | undefined {
  const written = text.trim().replace(/\s+/g, ' ')
  const words = isoDayOfSlashed(written) ?? written
  for (const [index, form] of FORMS.entries()) {
    const groups = form.exec(words)?.groups
    if (!groups) continue
    const { decade, quarter, month: name, number, day } = groups
    const year = decade ? Number(decade) * 10 : groups.year ? Number(groups.year) : yearAround
    if (year === undefined) continue
    const isBareYear = index === BARE_YEAR
    if (decade) return { first: dayText(year, 1, 1), last: dayText(year + 9, 12, 31), year, isBareYear }
    const named = name ? MONTHS.indexOf(name.slice(0, 3).toLowerCase()) + 1 : Number(number)
    const [from, to] = quarter ? [3 * Number(quarter) - 2, 3 * Number(quarter)] : isBareYear ? [1, 12] : [named, named]
    const isDay = day !== undefined
    if (from < 1 || to > 12 || (isDay && (Number(day) < 1 || Number(day) > daysIn(year, from)))) continue
    return {
      first: dayText(year, from, isDay ? Number(day) : 1),
      last: dayText(year, to, isDay ? Number(day) : daysIn(year, to)),
      year,
      isBareYear,
    }
  }
  return undefined
}

const SEPARATOR = /\s*[–—]\s*|\s+(?:-|to|through|thru|until|till)\s+/gi
const GOES_ON = /^(?:present|now|today|ongoing|current)$/i

/** Where the text may be cut in two. */
function cutsOf(text: string): [left: string, right: string][] {
  if (/^\d{4}-\d{4}$/.test(text)) return [[text.slice(0, 4), text.slice(5)]]
  return [...text.matchAll(SEPARATOR)].map(({ 0: separator, index }) => [
    text.slice(0, index),
    text.slice(index + separator.length),
  ])
}

/** `bareYear`: a year alone counts as a span, too. */
export function readDateSpan(given: string, bareYear = false): Omit<DateSpan, 'label'> | undefined {
  const text = given.trim()
  if (text.length > LONGEST) return undefined
  const whole = stretchOf(text)
  if (whole && (bareYear || !whole.isBareYear)) return { start: whole.first, end: whole.last, ranged: false }
  for (const [left, right] of cutsOf(text)) {
    if (GOES_ON.test(right.trim())) {
      const since = stretchOf(left)
      if (since) return { start: since.first, end: '', ranged: true }
      continue
    }
    const until = stretchOf(right)
    const from = until && (stretchOf(left) ?? stretchOf(left, until.year))
    if (from && from.first <= until.last) return { start: from.first, end: until.last, ranged: true }
  }
  return undefined
}

const LABELLED = [
  /^(?<label>.*)\((?<span>[^()]*)\)$/s,
  /^(?<label>[^:]*):\s+(?<span>.*)$/s,
  /^(?<label>.+?)\s+[–—-]\s+(?<span>.+)$/s,
]

/** A span that may have words before it, as in "Design (Q2 2021)". */
export function readLabelledSpan(given: string, { bareYear = false } = {}): DateSpan | undefined {
  const text = given.trim()
  if (!text || text.length > LONGEST) return undefined
  const whole = readDateSpan(text, bareYear)
  if (whole) return { label: '', ...whole }
  const groups = LABELLED.map((shape) => shape.exec(text)?.groups).find(Boolean)
  const label = groups?.label?.trim() ?? ''
  const span = /\p{L}/u.test(label) && groups?.span ? readDateSpan(groups.span, bareYear) : undefined
  return span && { label, ...span }
}
