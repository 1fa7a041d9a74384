import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { isIsoDay } from '@quendal/kit/format-time/days'
import { ownValue } from '@quendal/kit/own-value'
import { gregorianFormat } from './locale'
import { parseTypedDate } from './read-day'
import { parseTypedTime } from './read-time'

const DAY_STYLES = {
  short: { dateStyle: 'short' },
  medium: { dateStyle: 'medium' },
  long: { dateStyle: 'long' },
} as const
const NUMERIC = { year: 'numeric', month: 'numeric', day: 'numeric' } as const

export type DayStyle = WordOf<typeof DAY_STYLES>
const HOUR_CYCLES = { h12: true, h23: true }
export type HourCycle = WordOf<typeof HOUR_CYCLES>

/**
 * The day as a field shows it. The field reads its own text again, so a text that would not be read as the same day
 * gives way to a plainer one.
 */
export function formatDay(day: string, locale?: string, dayStyle?: DayStyle): string {
  if (!isIsoDay(day)) return day
  const date = new Date(`${day}T00:00:00Z`)
  const texts = [ownValue(DAY_STYLES, dayStyle) ?? DAY_STYLES.medium, NUMERIC].map((style) =>
    gregorianFormat(locale, style).format(date),
  )
  return texts.find((text) => parseTypedDate(text, locale) === day) ?? day
}

/** The time of day, "HH:MM", as a field shows it. */
export function formatTime(time: string, locale?: string, hourCycle?: HourCycle): string {
  if (parseTypedTime(time) !== time) return time
  const fields = { hour: 'numeric', minute: '2-digit', hourCycle: knownWord(HOUR_CYCLES, hourCycle) } as const
  const text = gregorianFormat(locale, fields).format(new Date(`2024-03-05T${time}:00Z`))
  return parseTypedTime(text) === time ? text : time
}
