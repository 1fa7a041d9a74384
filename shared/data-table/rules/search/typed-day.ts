import { momentReader } from '@quendal/data-table/rules/columns/moments'
import { isDated } from '@quendal/data-table/rules/filters/filter-kind'
import { columnFilterTest, type ValueTest } from '@quendal/data-table/rules/filters/match-column'
import { readTypedDate } from '@quendal/design-system/written-dates'

/**
 * The day that a search names in any way in which people here write days, as it is stored: "2026-12-30" for "30.12.2026".
 * Digits alone are more often the number of an order, and a day with a time means less than the whole day.
 */
export function typedDay(search: string): string | undefined {
  if (/^\p{Nd}*$/u.test(search.trim())) return undefined
  const typed = readTypedDate(search, { withTime: true })
  if (!typed.ok || momentReader()(typed.day) !== Date.parse(typed.instant ?? '')) return undefined
  return typed.day
}

/** Whether a cell holds that day, or a moment of it. */
export function dayTest(day: string): ValueTest {
  const until = new Date(Date.parse(day) + 86_400_000).toISOString().slice(0, 10)
  const isWithin = columnFilterTest({ kind: 'date', since: day, until })
  return (value) => isDated(value) && isWithin(value)
}
