/*
 * Works out the colour, if any, of a table's row or cell from a style and the row's data.
 * `rowColour` and `cellColour` each walk a chain of sources joined by `??`, so the first source
 * that yields a colour wins and later ones aren't asked. Rules in the chain are tested by
 * `matchesRule`, which reads the cell's value as text, as a number or as a calendar day. Day rules
 * depend on a zone kept in a global slot and read at each test, so a page has to set it before it
 * asks for colours.
 */
import { isValidTimeZone, todayInZone } from '@quendal/kit/format-time'
import { DAY_MS, ownZone } from '@quendal/kit/format-time/wall-time'
import { globalSlot } from '@quendal/kit/global-slot'
import { ownValue } from '@quendal/kit/own-value'
import { jsonOf, textOf } from '@quendal/kit/unknown-value'
import type { StyleRule, StyleTarget, TableStyle } from './table-style'
import type { StyleColour } from './tints'

export interface StyledRow {
  readonly id: string
  readonly data: Readonly<Record<string, unknown>>
}

/** The colour of a field's value, such as a choice's own. */
export type ColourOfValue = (field: string, value: unknown) => StyleColour | null | undefined

/** A page whose organization has a time zone of its own writes it here. */
export const colourRuleTimeZone = () =>
  globalSlot<{ zone?: string }>('quendal.design-system.color-rule-time-zone', () => ({}))

/**
 * A zone that is unset or that `isValidTimeZone` refuses gives way to `ownZone()`, so a bad
 * setting doesn't reach the day functions.
 */
const ruleZone = () => {
  const { zone } = colourRuleTimeZone()
  return zone && isValidTimeZone(zone) ? zone : ownZone()
}

/**
 * `0` and `false` count as values, and so does `[null]`, whose length is 1; a string of blanks
 * doesn't.
 */
const isEmpty = (value: unknown) =>
  value == null || (typeof value === 'string' && !value.trim()) || (Array.isArray(value) && value.length === 0)

function plainText(value: unknown): string {
  // Null has to go first, because `typeof null` is also 'object'.
  if (value == null) return ''
  if (Array.isArray(value)) return value.map(plainText).join(', ')
  return typeof value === 'object' ? (jsonOf(value) ?? '') : textOf(value)
}
const wordOf = (value: unknown) => plainText(value).trim().toLowerCase()

const DAY = /^\d{4}-\d{2}-\d{2}$/
const MOMENT = /^\d{4}-\d{2}-\d{2}[T ]/

/**
 * A bare day names no moment, so it is returned as it stands, whatever the zone. A day with a time
 * is moved into the rules' zone first: `2026-03-09T03:00:00Z` is still 2026-03-08 in New York.
 */
function dayIn(value: unknown): string | undefined {
  if (typeof value !== 'string') return undefined
  if (DAY.test(value)) return value
  const moment = MOMENT.test(value) ? Date.parse(value.replace(' ', 'T')) : Number.NaN
  return Number.isNaN(moment) ? undefined : todayInZone(ruleZone(), moment)
}

/**
 * A bare day parses as midnight UTC and `toISOString` prints UTC, so no daylight-saving change can
 * shift the result by a day.
 */
const daysAfter = (day: string, count: number) => new Date(Date.parse(day) + count * DAY_MS).toISOString().slice(0, 10)

/**
 * Days are compared as strings, which sorts them by time because `YYYY-MM-DD` has a fixed width
 * and puts the year first.
 */
function matchesDay(op: string, day: string, today: string, value: string): boolean {
  switch (op) {
    case 'is_overdue':
      return day < today
    case 'is_today':
      return day === today
    case 'is_this_week': {
      // `getUTCDay` gives 0 for Sunday, so `(day + 6) % 7` is the number of days since Monday.
      // Sunday 2026-03-08 gives 6, hence Monday 2026-03-02, and the week ends before 2026-03-09.
      const monday = daysAfter(today, -((new Date(today).getUTCDay() + 6) % 7))
      return day >= monday && day < daysAfter(monday, 7)
    }
    default: {
      // `Number('')` is 0, which would make a rule without a count match today, so an empty value
      // becomes NaN and fails. A fraction is floored below: with 2.9, the day after tomorrow
      // matches and the next one doesn't.
      const count = value ? Number(value) : Number.NaN
      // Counted back from the day, since no calendar reaches as far as a rule may say.
      return (
        Number.isFinite(count) && day >= today && (Date.parse(day) - Date.parse(today)) / DAY_MS <= Math.floor(count)
      )
    }
  }
}

function compare(value: unknown, limit: string, holds: (value: number, limit: number) => boolean): boolean {
  const text = plainText(value).trim()
  // Blank text on either side becomes NaN instead of 0, so an empty cell is not `lte` 0, and words
  // such as 'abc' match no comparison.
  const [one, other] = [text ? Number(text) : Number.NaN, limit ? Number(limit) : Number.NaN]
  return Number.isFinite(one) && Number.isFinite(other) && holds(one, other)
}

/** Whether the rule colours a cell with this value. Days are counted in the rules' time zone. */
export function matchesRule(
  { op, value: given }: Pick<StyleRule, 'op' | 'value'>,
  value: unknown,
  now = Date.now(),
): boolean {
  const asked = wordOf(given)
  // An array matches when one of its items does. So `is_not` holds only when no item is the asked
  // word.
  const isIt = () => (Array.isArray(value) ? value.some((item) => wordOf(item) === asked) : wordOf(value) === asked)
  switch (op) {
    case 'is':
      return isIt()
    case 'is_not':
      return !isIt()
    case 'contains':
      // Each string includes the empty one, so without the first test a rule with no value would
      // colour all cells.
      return asked !== '' && plainText(value).toLowerCase().includes(asked)
    case 'is_empty':
      return isEmpty(value)
    case 'not_empty':
      return !isEmpty(value)
    case 'is_true':
      return value === true
    case 'is_false':
      return value === false
    case 'gt':
      return compare(value, asked, (one, limit) => one > limit)
    case 'gte':
      return compare(value, asked, (one, limit) => one >= limit)
    case 'lt':
      return compare(value, asked, (one, limit) => one < limit)
    case 'lte':
      return compare(value, asked, (one, limit) => one <= limit)
    case 'is_overdue':
    case 'is_today':
    case 'is_this_week':
    case 'in_next_days': {
      const day = dayIn(value)
      // A value without a readable day matches none of the four day rules.
      return day !== undefined && matchesDay(op, day, todayInZone(ruleZone(), now), asked)
    }
    default:
      // A stored rule can come from a newer copy.
      return false
  }
}

/**
 * Only the first item of an array decides. `true` is green without asking `colourOfValue`, while
 * `false` and empty values give nothing, so that the caller's chain can go on.
 */
function colourByField(
  { colorBy }: TableStyle,
  target: StyleTarget,
  { data }: StyledRow,
  colourOfValue: ColourOfValue,
): StyleColour | undefined {
  if (colorBy?.target !== target) return undefined
  const held = ownValue(data, colorBy.field)
  const value = Array.isArray(held) ? held[0] : held
  if (value === true) return 'green'
  return value === false || isEmpty(value) ? undefined : (colourOfValue(colorBy.field, value) ?? undefined)
}

/**
 * Paint on the row comes first, then the first matching row rule, then the colour of the chosen
 * field's value. A row rule may test any field, since it colours the whole row.
 */
export function rowColour(style: TableStyle, row: StyledRow, colourOfValue: ColourOfValue): StyleColour | undefined {
  return (
    ownValue(style.rows ?? {}, row.id) ??
    style.rules?.find((rule) => rule.target === 'row' && matchesRule(rule, ownValue(row.data, rule.field)))?.color ??
    colourByField(style, 'row', row, colourOfValue)
  )
}

/**
 * A column's colour comes last, so it shows only where neither paint, nor a rule, nor the field's
 * value has coloured the cell. The row's own colour plays no part here.
 */
export function cellColour(
  style: TableStyle,
  row: StyledRow,
  field: string,
  colourOfValue: ColourOfValue,
): StyleColour | undefined {
  const isForCell = (rule: StyleRule) => rule.target === 'cell' && rule.field === field
  return (
    ownValue(ownValue(style.cells ?? {}, row.id) ?? {}, field) ??
    style.rules?.find((rule) => isForCell(rule) && matchesRule(rule, ownValue(row.data, field)))?.color ??
    (style.colorBy?.field === field ? colourByField(style, 'cell', row, colourOfValue) : undefined) ??
    ownValue(style.columns ?? {}, field)
  )
}
