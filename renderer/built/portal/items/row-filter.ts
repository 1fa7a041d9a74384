/*
 * Decides in memory whether a row passes an item's filter. `passesFilter` wants the condition of
 * each field key to hold, so an empty filter lets the row through. `matches` takes lists apart
 * until one value meets one condition, then compares them as a date window, as a range or as
 * words.
 */
import { textOr } from '@quendal/data/stored-values'
import { parseInstant } from '@quendal/kit/format-time'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { isRelativeWindow, relativeWindow } from '@quendal/records/date-windows'
import type { PortalRow } from '../reads/portal-doors'
import { searchText } from '../record-words/search'
import type { ShownField } from '../record-words/shown-field'

/**
 * `to` leaves its bound out, while `lte` takes it in.
 */
const BOUNDS: Readonly<Record<string, (value: number, bound: number) => boolean>> = {
  from: (value, bound) => value >= bound,
  gte: (value, bound) => value >= bound,
  gt: (value, bound) => value > bound,
  to: (value, bound) => value < bound,
  lt: (value, bound) => value < bound,
  lte: (value, bound) => value <= bound,
}

/** Numbers and dates as they are compared; nothing for anything else. */
const comparable = (value: unknown) =>
  typeof value === 'number' ? value : (parseInstant(textOr(value, ''))?.getTime() ?? Number.NaN)

const wordsOf = (value: unknown) =>
  (isRecord(value) && 'id' in value ? textOr(value.id, '') : searchText(value)).toLowerCase()

/**
 * A value that is neither a number nor a date becomes NaN, which fails all comparisons, so it
 * passes only where no bound is set. A null bound leaves its side open, and an unknown bound name
 * fails the row.
 */
function isWithin(value: unknown, range: Readonly<Record<string, unknown>>): boolean {
  const held = comparable(value)
  return Object.entries(range).every(([name, bound]) => {
    const passes = ownValue(BOUNDS, name)
    return bound == null || (passes?.(held, comparable(bound)) ?? false)
  })
}

function matches(value: unknown, condition: unknown, field: ShownField | undefined): boolean {
  // Lists are opened before anything else, and one match is enough on either side. An empty list
  // therefore matches nothing.
  if (Array.isArray(condition)) return condition.some((one) => matches(value, one, field))
  if (Array.isArray(value)) return value.some((one) => matches(one, condition, field))
  // Has to stand before the plain range below, which would take 'relative' for an unknown bound
  // and fail the row. The field supplies the zone and says whether it holds instants; a window
  // that gives no bounds matches nothing.
  if (isRelativeWindow(condition)) {
    const bounds = relativeWindow(condition, { zone: field?.zone, instants: field?.format?.id === 'datetime' })
    return bounds !== undefined && isWithin(value, { ...bounds })
  }
  // A record with an `id` is a value to be equal to, not a range, and goes on to the comparison by
  // words.
  if (isRecord(condition) && !('id' in condition)) return isWithin(value, condition)
  return wordsOf(value) === wordsOf(condition)
}

/** Whether the row passes a filter that has a value, a list of values, a range or a window for each field key. */
export const passesFilter = (
  { document }: PortalRow,
  filter: Readonly<Record<string, unknown>>,
  shown: readonly ShownField[],
): boolean =>
  Object.entries(filter).every(([key, condition]) =>
    matches(
      ownValue(document, key),
      condition,
      shown.find((field) => field.key === key),
    ),
  )
