import { type DateDuration, parseDate } from '@internationalized/date'
import { isIsoDay } from '@quendal/kit/format-time/days'

interface Key {
  readonly key: string
  readonly shiftKey: boolean
}

/** Day strings begin with year 1 and end with 9999, and so does the calendar. */
function dayLater(day: string, way: DateDuration): string {
  const later = parseDate(day).add(way).toString()
  return isIsoDay(later) ? later : day
}

/** Where a key leads from a day of the calendar; nothing for any other key. */
export function dayByKey(day: string, { key, shiftKey }: Key, weekStart: number): string | undefined {
  const daysIntoWeek = (parseDate(day).toDate('UTC').getUTCDay() - weekStart + 7) % 7
  const months = shiftKey ? 12 : 1
  const moves: Record<string, { days: number } | { months: number }> = {
    ArrowLeft: { days: -1 },
    ArrowRight: { days: 1 },
    ArrowUp: { days: -7 },
    ArrowDown: { days: 7 },
    Home: { days: -daysIntoWeek },
    End: { days: 6 - daysIntoWeek },
    PageUp: { months: -months },
    PageDown: { months },
  }
  const move = Object.hasOwn(moves, key) ? moves[key] : undefined
  return move && dayLater(day, move)
}

/** The same day of another month, or that month's last. */
export const dayMonthsLater = (day: string, months: number): string => dayLater(day, { months })
