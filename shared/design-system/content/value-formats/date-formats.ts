import {
  DEFAULT_DATE_TIME,
  dayWrittenAsMidnight,
  displayLocale,
  displayZoneOptions,
  fixedOffsetZone,
  readDateValue,
  valueDateText,
  wallClockInUtc,
  zoneDateTimeText,
} from '@quendal/kit/format-time'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import type { ValueFormat } from './value-format'

const FIELDS = {
  date: { year: 'numeric', month: 'short', day: 'numeric' },
  datetime: DEFAULT_DATE_TIME,
} as const

export const dateFormat: ValueFormat = {
  label: 'Date',
  // A day that is stored as its midnight in UTC would be the day before for everyone west of it.
  format: (value) => storedDateText(dayWrittenAsMidnight(value) ?? value, 'date'),
}

export const dateTimeFormat: ValueFormat = {
  label: 'Date and time',
  format(value, { businessZone }) {
    const isZoned = stringOrEmpty(businessZone).trim() && !wallClockInUtc(value)
    // With a zone that the platform does not know, the value is still a good one and shows as without.
    return (isZoned && zoneDateTimeText(readDateValue(value), businessZone)) || storedDateText(value, 'datetime')
  },
}

function storedDateText(value: unknown, kind: keyof typeof FIELDS): string | null {
  const date = readDateValue(value)
  if (!date) return null
  const text = (moment: Date, timeZone: string | undefined) =>
    valueDateText(moment, kind, displayLocale(), { ...FIELDS[kind], timeZone })

  const wallClock = wallClockInUtc(value)
  if (wallClock) return text(wallClock, 'UTC')
  // Without any zone, each cell of a long table would make a formatter of its own.
  return text(date, displayZoneOptions(date).timeZone ?? fixedOffsetZone(date))
}
